/*
 * Checks the reply window, the next moment the branch hours may change, and the limits on timers.
 * The functions take the current time as an argument, so a fixed moment serves throughout and no
 * clock has to be faked.
 */
import { ReplyRules, ReplyState, delayUntil, nextBranchBoundary, replyState } from './reply-rules';

const hour = 3_600_000;
/**
 * Local noon, as branch hours are local too. Months count from 0, so 5 is June.
 */
const now = new Date(2026, 5, 10, 12).getTime();

describe('replyState', () => {
  const usual = { messageReplyTimeout: '24', isRestrictToBranchHour: false, asksUrgency: false };

  // The window's end already counts as closed: 23.9 hours are open, 24 are not. The -0.01 stands
  // for a message 36 seconds ahead of the device.
  it.each<[Partial<ReplyRules>, number, boolean, ReplyState]>([
    [{}, 23.9, false, 'open'],
    [{}, 24, true, 'closed'],
    [{ messageReplyTimeout: undefined }, 9000, true, 'open'],
    [{ messageReplyTimeout: '' }, 9000, true, 'open'],
    [{ messageReplyTimeout: '0' }, -0.01, true, 'closed'],
    [{ isRestrictToBranchHour: true }, 9000, true, 'open'],
    [{ isRestrictToBranchHour: true, asksUrgency: true }, 1, false, 'closed'],
    [{ asksUrgency: true }, 1, false, 'askUrgency'],
    [{ asksUrgency: true }, 1, true, 'open'],
    [{ asksUrgency: true }, 25, false, 'closed'],
  ])('with %j, %d hours on, working %s: %s', (rules, hoursAgo, isWorking, expected) => {
    expect(replyState({ ...usual, ...rules }, now - hoursAgo * hour, now, isWorking)).toBe(
      expected,
    );
  });
});

describe('nextBranchBoundary', () => {
  // Closing at 17 gives 17:01, since the closing minute still counts as open.
  it.each([
    ['closing', 9, 17, [10, 17, 1]],
    ['opening', 13, 17, [10, 13, 0]],
    ['the end of the day, for hours past midnight', 9, 6, [11, 0, 0]],
    ['the next one, at the moment of opening', 12, 14, [10, 14, 1]],
  ])('is %s', (_what, start, end, [day, hours, minutes]) => {
    const branch = {
      isWorkingHours: true,
      homeInfusionStartTimeHours: start,
      homeInfusionEndTimeHours: end,
    };
    expect(new Date(nextBranchBoundary(branch, now))).toEqual(
      new Date(2026, 5, day, hours, minutes),
    );
  });
});

// A past moment waits one second, and 9000 hours are cut to the longest wait a timer takes.
it('never sets a timer that would fire at once', () => {
  expect(delayUntil(now - 1, now)).toBe(1000);
  expect(delayUntil(now + 9000 * hour, now)).toBeLessThan(2 ** 31);
});
