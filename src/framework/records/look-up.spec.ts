import { lateReply } from '@testing/test-views';
import { LookUp } from './look-up';

describe('LookUp', () => {
  it('never offers the list of another scope, however late the new one is', async () => {
    const replies = { a: lateReply<object[]>(), b: lateReply<object[]>() };
    let scope: keyof typeof replies = 'a';
    const read = () => replies[scope].reply as Promise<{ id: string }[]>;
    const lookUp = new LookUp<{ id: string }>({ code: 'id', text: 'id', scope: () => scope, read });
    const first = lookUp.load();
    scope = 'b';
    replies.a.answer([{ id: 'old' }]);
    await first;
    expect(lookUp.items()).toBeUndefined();
    const second = lookUp.load();
    expect(lookUp.state()).toBe('loading');
    replies.b.answer([{ id: 'new' }]);
    await second;
    expect([lookUp.items(), lookUp.state()]).toEqual([[{ id: 'new' }], 'ready']);
  });
});
