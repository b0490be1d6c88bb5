import { expect, test } from 'vitest';
import { applyNameCase } from './nameCase';

test.each([
  ['  mARÍA   josé ', 'CAPITALIZE', 'María José'],
  ['JEAN-PIERRE', 'CAPITALIZE', 'Jean-pierre'],
  ['ana  LÓPEZ', ' uppercase ', 'ANA LÓPEZ'],
  ['Ana', 'LOWERCASE', 'ana'],
  [' mcDonald  jr ', 'NONE', 'mcDonald jr'],
  ['ana', 'SOMETHING', 'Ana'],
  ['გიორგი ana', 'CAPITALIZE', 'გიორგი Ana'],
  ['გიორგი ana', 'UPPERCASE', 'გიორგი ANA'],
  ['İBRAHİM', 'CAPITALIZE', 'İbrahim'],
  [null, 'CAPITALIZE', ''],
])('converts "%s" to the style %s: "%s"', (text, style, expected) => {
  expect(applyNameCase(text, style)).toBe(expected);
});
