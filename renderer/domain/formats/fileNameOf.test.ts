import { expect, it } from 'vitest';
import { fileNameOf } from './fileNameOf';

it.each([
  ['10K / Élite', '10K - Élite'],
  ['C:\\races|"5K"?* ', 'C--races--5K---'],
  ['St. Moritz Run...', 'St. Moritz Run'],
])('converts the title %j to the file name %j', (title, name) => expect(fileNameOf(title)).toBe(name));
