// This smaller build, without subtitles and alternative audio tracks, has no type declarations.
declare module 'hls.js/light' {
  export { default } from 'hls.js';
}
