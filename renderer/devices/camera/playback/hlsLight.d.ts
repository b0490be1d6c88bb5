// The light build has no subtitles or alternative audio tracks. It comes without type declarations.
declare module 'hls.js/light' {
  export { default } from 'hls.js';
}
