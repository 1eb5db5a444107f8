import { TestBed } from '@angular/core/testing';
import { Router } from '@angular/router';
import { httpError, ok, refused } from '@testing/test-client';
import { waitFor } from '@testing/wait-for';
import { openScreen, setUpViews } from '@testing/test-views';
import { NewsDetail } from './news-detail';
import { toNewsItem, type NewsRow } from './news-item';
import { NewsListComponent } from './news-list';
import { NewsService } from './news-service';

const letters = (count: number) => 'a'.repeat(count);
const itemOf = (row: NewsRow, language = 'pt') => toNewsItem(row, 'http://hr/', language);

function start() {
  const label = (label: string) => ({ label, visible: true });
  const view = {
    noData: label('Nada'),
    backLabel: label('Voltar'),
    attachmentsLabel: label('Anexos'),
  };
  return setUpViews({ general: { view } });
}

describe('the news', () => {
  it.each<[NewsRow, string, object]>([
    [{ TITULO: letters(50) }, 'pt', { TITULOTRUNC: letters(50), SUBTITULOTRUNC: '' }],
    [{ TITULO: letters(51) }, 'pt', { TITULOTRUNC: `${letters(50)}...`, TITULO: letters(51) }],
    [{ SUBTITULO: letters(116) }, 'pt', { SUBTITULOTRUNC: `${letters(115)}...` }],
    [{ DATA_PUBLICACAO: '2026-03-02' }, 'pt', { DATA_PUBLICACAO: '2, março, 2026' }],
    [{ DATA_PUBLICACAO: '2026-03-02' }, 'en', { DATA_PUBLICACAO: '2, March, 2026' }],
    [{ DATA_PUBLICACAO: 'ontem', DOCS: '' }, 'pt', { DATA_PUBLICACAO: 'ontem', DOCS: [] }],
  ])('shows %j in %s', (row, language, shown) => {
    expect(itemOf(row, language)).toMatchObject(shown);
  });

  it.each([
    [refused(), 'Nada'],
    [httpError(500), 'Não foi possível carregar estes dados'],
  ])('tells an empty list from one that could not be read', async (reply, text) => {
    start().server.on('noticias', reply);
    const { fixture } = await openScreen(NewsListComponent);
    expect(fixture.nativeElement.textContent).toContain(text);
  });

  it('opens an item without its scripts, and reads an attachment that failed again', async () => {
    const { server } = start();
    server.on('docs/1', httpError(404)).on('docs/2', new Blob(['b'], { type: 'text/plain' }));
    const DOCS = [1, 2].map((ID) => ({ ID, DOC_LINK: `docs/${ID}`, NOME: `${ID}.txt` }));
    const TEXTO = '<b onclick="alert(1)">Olá</b><script>alert(2)</script>';
    TestBed.inject(NewsService).setNoticia(itemOf({ TEXTO, DOCS, FOTO_LINK: 'a.png' }));
    const { fixture } = await openScreen(NewsDetail);
    const page: HTMLElement = fixture.nativeElement;
    await waitFor(() => page.querySelector('.body'));

    expect(page.querySelector('.body b')?.getAttributeNames()).toEqual([]);
    expect(page.querySelector('script, article > img')).toBeNull();
    expect(page.textContent).toMatch(/^(?!.*1\.txt).*2\.txt.*carregar todos os anexos/s);
    server.on('docs/1', new Blob(['a'], { type: 'text/plain' }));
    page.querySelector<HTMLElement>('try-again button')!.click();
    await waitFor(() => page.textContent.includes('1.txt'));
    expect(page.querySelector('try-again')).toBeNull();
  });

  it('goes back from the page if no item is selected any more', async () => {
    start().server.on('noticias', ok());
    const navigate = vi.spyOn(TestBed.inject(Router), 'navigateByUrl');
    TestBed.inject(NewsService).setNoticia(itemOf({ TITULO: 'Uma' }));
    (await openScreen(NewsDetail)).fixture.destroy();
    expect(navigate).not.toHaveBeenCalled();
    await openScreen(NewsDetail);
    expect(navigate).toHaveBeenCalled();
  });
});
