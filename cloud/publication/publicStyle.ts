/*
 * Builds one self-contained stylesheet string when the module loads. The "?inline" imports supply
 * the fonts and the logo as data URLs and the page's CSS as text, and the joined result is what
 * publicationService serves as page.css.
 */
import logo from '../../assets/brandLogoImage.png?inline';
import figures from '@fontsource/bebas-neue/files/bebas-neue-latin-400-normal.woff2?inline';
import figuresExtended from '@fontsource/bebas-neue/files/bebas-neue-latin-ext-400-normal.woff2?inline';
import text from '@fontsource/space-grotesk/files/space-grotesk-latin-400-normal.woff2?inline';
import textExtended from '@fontsource/space-grotesk/files/space-grotesk-latin-ext-400-normal.woff2?inline';
import boldText from '@fontsource/space-grotesk/files/space-grotesk-latin-700-normal.woff2?inline';
import boldTextExtended from '@fontsource/space-grotesk/files/space-grotesk-latin-ext-700-normal.woff2?inline';
import style from './publicPage.css?inline';

/**
 * Each font comes in two files split by character, so a browser uses the extended one just for
 * text that needs it: "é" (U+E9) falls in LATIN, "ő" (U+151) in EXTENDED.
 */
const LATIN = 'U+0-FF, U+2000-206F';
const EXTENDED = 'U+100-2AF, U+1E00-1EFF';

const font = (family: string, weight: number, range: string, source: string) =>
  `@font-face { font-family: '${family}'; font-weight: ${weight}; unicode-range: ${range}; src: url(${source}) }`;

/** Includes the fonts and the logo, so that a phone only downloads one file. */
export const publicStyle = [
  font('Bebas Neue', 400, LATIN, figures),
  font('Bebas Neue', 400, EXTENDED, figuresExtended),
  font('Space Grotesk', 400, LATIN, text),
  font('Space Grotesk', 400, EXTENDED, textExtended),
  font('Space Grotesk', 700, LATIN, boldText),
  font('Space Grotesk', 700, EXTENDED, boldTextExtended),
  style,
  `h1 { background: url(${logo}) 0 50% / 44px no-repeat }`,
].join('\n');
