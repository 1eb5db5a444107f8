import { crc32 } from 'node:zlib';
import type { Upload } from './route';

/** Little-endian numbers, each with its width in bytes. */
function packed(...fields: [value: number, width: 2 | 4][]): Buffer {
  return Buffer.concat(
    fields.map(([value, width]) => {
      const bytes = Buffer.alloc(width);
      bytes.writeUIntLE(value, 0, width);
      return bytes;
    }),
  );
}

const VERSION = 20;
const UTF8_NAMES = 0x800;
/** 1 January 1980, the first day that the format knows. */
const FIRST_DAY = 0x21;

/** A real archive, whose files are stored without compression. */
export function makeZip(files: Upload[]): Buffer {
  const entries: Buffer[] = [];
  const directory: Buffer[] = [];
  let offset = 0;
  for (const { name, content } of files) {
    const title = Buffer.from(name);
    const facts = Buffer.concat([
      packed([VERSION, 2], [UTF8_NAMES, 2], [0, 4], [FIRST_DAY, 2], [crc32(content), 4]),
      packed([content.length, 4], [content.length, 4], [title.length, 2], [0, 2]),
    ]);
    const entry = Buffer.concat([packed([0x04034b50, 4]), facts, title, content]);
    directory.push(packed([0x02014b50, 4], [VERSION, 2]), facts);
    directory.push(Buffer.alloc(10), packed([offset, 4]), title);
    entries.push(entry);
    offset += entry.length;
  }
  const listing = Buffer.concat(directory);
  const count = packed([0x06054b50, 4], [0, 4], [files.length, 2], [files.length, 2]);
  const place = packed([listing.length, 4], [offset, 4], [0, 2]);
  return Buffer.concat([...entries, listing, count, place]);
}
