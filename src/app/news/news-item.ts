import { asRows } from '@core/http/read-reply';
import { KelNgDateService } from '@framework/dates/date-service';
import { asText } from '@framework/values/texts';

const TITLE_LENGTH = 50;
const SUBTITLE_LENGTH = 115;

export interface NewsDocument {
  ID: number | string;
  DOC_LINK: string;
  NOME: string;
  MIMETYPE: string;
}

/** A news item as the server sends it. */
export interface NewsRow {
  TITULO?: string;
  SUBTITULO?: string;
  /** HTML. */
  TEXTO?: string;
  /** Without a name there is no picture, even if `FOTO_LINK` has a value. */
  FOTO_NOME?: string;
  FOTO_LINK?: string;
  DATA_PUBLICACAO?: string;
  DOCS?: unknown;
}

export type NewsItem = ReturnType<typeof toNewsItem>;

/** What the card and the page show. A date that cannot be read stays as it was sent. */
export function toNewsItem(row: NewsRow, server: string, language: string) {
  const [title, subtitle] = [asText(row.TITULO), asText(row.SUBTITULO)];
  const day = KelNgDateService.getDateMoment(row.DATA_PUBLICACAO);
  return {
    TITULO: title,
    SUBTITULO: subtitle,
    TITULOTRUNC: cut(title, TITLE_LENGTH),
    SUBTITULOTRUNC: cut(subtitle, SUBTITLE_LENGTH),
    TEXTO: asText(row.TEXTO),
    FOTO_NOME: row.FOTO_NOME,
    FOTO_LINK: server + asText(row.FOTO_LINK),
    DATA_PUBLICACAO: day?.isValid()
      ? day.locale(language).format('D, MMMM, YYYY')
      : asText(row.DATA_PUBLICACAO),
    DOCS: asRows<NewsDocument>(row.DOCS) ?? [],
  };
}

function cut(text: string, length: number): string {
  return text.length > length ? `${text.slice(0, length)}...` : text;
}
