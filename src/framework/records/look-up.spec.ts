import { lateReply } from '@testing/test-views';
import { LookUp } from './look-up';

describe('LookUp', () => {
  it('keeps the list of the latest load, when an earlier one answers after it', async () => {
    const { reply, answer } = lateReply<object[]>();
    const read = vi
      .fn()
      .mockReturnValueOnce(reply)
      .mockResolvedValue([{ id: 'new' }]);
    const lookUp = new LookUp<{ id: string }>({ code: 'id', text: 'id', read });
    const early = lookUp.load();
    await lookUp.load();
    answer([{ id: 'old' }]);
    await early;
    expect([lookUp.items(), lookUp.state()]).toEqual([[{ id: 'new' }], 'ready']);
  });
});
