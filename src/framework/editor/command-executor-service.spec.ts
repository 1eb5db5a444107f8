import { TestBed } from '@angular/core/testing';
import { lastValueFrom } from 'rxjs';
import { setUpClient } from '@testing/test-client';
import { EditorCommandExecutorService as Executor } from './command-executor-service';

/** jsdom has no editing commands, so these tests only record which ones are called. */
function setUp(selected: string | undefined) {
  const { server } = setUpClient({}, [Executor]);
  const executor = TestBed.inject(Executor);
  const commands: string[] = [];
  document.execCommand = (name, _ui, value) => !!commands.push(`${name} ${value}`);
  window.getSelection()?.removeAllRanges();
  if (selected !== undefined) {
    executor.savedSelection = document.createRange();
    executor.savedSelection.selectNodeContents(new Text(selected));
  }
  return { executor, commands, server };
}

afterEach(() => Reflect.deleteProperty(document, 'execCommand'));

const video = (videoUrl: string) => ({ videoUrl, width: '4', height: '3' });
const link = (urlLink: string, urlNewTab: boolean) => ({ urlLink, urlText: 'a', urlNewTab });

describe('EditorCommandExecutorService', () => {
  it.each<[string, (executor: Executor) => void]>([
    ['formatBlock div', (e) => e.execute('removeBlockquote')],
    ['createLink https://www.a.pt/b', (e) => e.createLink(link('www.a.pt/b', false))],
    ['createLink docs/a', (e) => e.createLink(link('docs/a', false))],
    ['insertImage a.png', (e) => e.insertImage('a.png')],
    ['foreColor red', (e) => e.insertColor('red', 'textColor')],
    ['hiliteColor red', (e) => e.insertColor('red', 'backgroundColor')],
    ['insertHTML <span style="font-size: 14px;">&lt;b</span>', (e) => e.setFontSize('14')],
    ['insertHTML <span style="font-size: 1.2rem;">&lt;b</span>', (e) => e.setFontSize('1.2rem')],
    ['insertHTML <span style="font-family: &quot;A;">&lt;b</span>', (e) => e.setFontName('"A')],
    [
      'insertHTML <iframe width="4" height="3" src="https://youtu.be/x"></iframe>',
      (e) => e.insertVideo(video('https://youtu.be/x')),
    ],
    [
      'insertHTML <video width="4" height="3" controls="true"><source src="http://a/b"></video>',
      (e) => e.insertVideo(video('http://a/b')),
    ],
  ])('runs %s', (command, operate) => {
    const { executor, commands } = setUp('<b');
    operate(executor);
    expect(commands).toEqual([command]);
  });

  it.each<[string, string | undefined, (executor: Executor) => void]>([
    ['Range out of the editor', undefined, (e) => e.createLink(link('http://a', true))],
    ['No Selection Made', '', (e) => e.setFontSize(14)],
    ['Invalid URL', '', (e) => e.createLink(link('javascript:a', true))],
    ['Invalid URL', '', (e) => e.insertImage('javascript:a')],
    ['Invalid URL', '', (e) => e.insertVideo(video('javascript:a//http://b'))],
    ['Invalid video URL', '', (e) => e.insertVideo(video('film.mp4'))],
    ['Image Endpoint isn`t provided or invalid', '', (e) => e.uploadImage(undefined, '')],
    ['Invalid Image', '', (e) => e.uploadImage(undefined, 'http://a')],
  ])('fails with "%s", and changes nothing (%#)', (text, selected, operate) => {
    const { executor, commands } = setUp(selected);
    expect(() => operate(executor)).toThrow(text);
    expect(commands).toEqual([]);
  });

  it('uploads a picture to the end point as it is given', async () => {
    const { executor, server } = setUp('');
    server.on('pictures', { url: 'a.png' });
    const upload = executor.uploadImage(new File(['x'], 'a.png'), 'http://pictures/{client}');
    expect(await lastValueFrom(upload)).toMatchObject({ body: { url: 'a.png' } });
    const [{ url, body }] = server.requests;
    expect([url, (body as FormData).has('file')]).toEqual(['http://pictures/{client}', true]);
  });
});
