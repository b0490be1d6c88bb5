import { expect, it } from 'vitest';
import { fileNameOf } from './fileNameOf';

it.each([
  ['10K / Élite', '10K - Élite'],
  ['C:\\races|"5K"?* ', 'C--races--5K---'],
  ['St. Moritz Run...', 'St. Moritz Run'],
])('the title %j names the file %j', (title, name) => expect(fileNameOf(title)).toBe(name));
