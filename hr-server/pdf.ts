const LINES_PER_PAGE = 38;

/** Characters that Latin-1 lacks, with their code in the encoding of the PDF's fonts. */
const BEYOND_LATIN_1: Record<string, string> = {
  '€': '\x80',
  '…': '\x85',
  '‘': '\x91',
  '’': '\x92',
  '“': '\x93',
  '”': '\x94',
  '–': '\x96',
  '—': '\x97',
};

function literal(text: string): string {
  const encoded = text.replace(/[^ -~\xa0-\xff]/gu, (sign) => BEYOND_LATIN_1[sign] ?? '?');
  return `(${encoded.replace(/[\\()]/g, '\\$&')})`;
}

/** A PDF of A4 pages, each under the title. A line is not wrapped: some 90 characters fit. */
export function makePdf(title: string, lines: string[] = []): Buffer {
  const pages = Array.from({ length: Math.ceil(lines.length / LINES_PER_PAGE) || 1 }, (_, page) => {
    const own = lines.slice(page * LINES_PER_PAGE, (page + 1) * LINES_PER_PAGE);
    const body = own.map((line) => `${literal(line)} '`).join('\n');
    return `BT /F1 18 Tf 56 780 Td ${literal(title)} Tj /F1 11 Tf 18 TL T*\n${body}\nET`;
  });
  const kids = pages.map((_, page) => `${4 + 2 * page} 0 R`).join(' ');
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    `<< /Type /Pages /Kids [${kids}] /Count ${pages.length} /MediaBox [0 0 595 842] >>`,
    '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica /Encoding /WinAnsiEncoding >>',
    ...pages.flatMap((text, page) => [
      `<< /Type /Page /Parent 2 0 R /Resources << /Font << /F1 3 0 R >> >> /Contents ${5 + 2 * page} 0 R >>`,
      `<< /Length ${text.length} >>\nstream\n${text}\nendstream`,
    ]),
  ];

  // Each character is one byte, so the length of the text is also the offset in the file.
  let file = '%PDF-1.4\n';
  let table = `xref\n0 ${objects.length + 1}\n0000000000 65535 f \n`;
  objects.forEach((object, index) => {
    table += `${String(file.length).padStart(10, '0')} 00000 n \n`;
    file += `${index + 1} 0 obj\n${object}\nendobj\n`;
  });
  const trailer = `trailer\n<< /Size ${objects.length + 1} /Root 1 0 R >>\nstartxref\n${file.length}`;
  return Buffer.from(`${file}${table}${trailer}\n%%EOF\n`, 'latin1');
}
