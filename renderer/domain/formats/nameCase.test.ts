import { expect, test } from 'vitest';
import { applyNameCase } from './nameCase';

test.each([
  ['  mARÍA   josé ', 'CAPITALIZE', 'María José'],
  ['JEAN-PIERRE', 'CAPITALIZE', 'Jean-pierre'],
  ['ana  LÓPEZ', ' uppercase ', 'ANA LÓPEZ'],
  ['Ana', 'LOWERCASE', 'ana'],
  [' mcDonald  jr ', 'NONE', 'mcDonald jr'],
  ['ana', 'SOMETHING', 'Ana'],
  [null, 'CAPITALIZE', ''],
])('writes "%s" in the style %s as "%s"', (text, style, expected) => {
  expect(applyNameCase(text, style)).toBe(expected);
});
