import { gzipSync } from 'node:zlib';
import { END_OF_FILES, packFile } from '../storage/tarFiles';

export function packedArchive(files: Record<string, string>): Buffer {
  const packed = Object.entries(files).map(([name, text]) => packFile(name, text));
  return gzipSync(Buffer.concat([...packed, END_OF_FILES]));
}
