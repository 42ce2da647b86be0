import { ActivityNames } from './activity-names';
import { ApiEndpoints } from './api-endpoints';
import { ConfigKeys } from './config-keys';
import { CountryList } from './country-list';
import { Privileges } from './privileges';
import { RoutePaths } from './route-paths';
import { ServerPaths } from './server-paths';
import { SocketEvents } from './socket-events';

function repeated(values: readonly string[]): string[] {
  return values.filter((value, index) => values.indexOf(value) !== index);
}

describe('tables shared with the servers', () => {
  it.each([
    ['ApiEndpoints', ApiEndpoints, ['visits']],
    ['RoutePaths', RoutePaths, []],
    ['Privileges', Privileges, []],
    ['SocketEvents', SocketEvents, []],
    ['ConfigKeys', ConfigKeys, []],
  ])('%s gives no value twice by mistake', (_, table, twice) => {
    expect(repeated(Object.values(table))).toEqual(twice);
  });

  it('find the folders of uploads and pictures beside the chat application', () => {
    expect(ServerPaths.writableFilePath).toMatch(/^\/\w+\/writable\/filetransfer\/uploads\/$/);
    expect(ServerPaths.profilePicPath).toMatch(/^\/\w+\/vorabel\/avatars\/$/);
  });
});

describe('CountryList', () => {
  it('has each country once', () => {
    expect(repeated(CountryList.map(({ code }) => code))).toEqual([]);
  });

  it.each([
    ['+1', 'US'],
    ['+7', 'RU'],
    ['+44', 'GG'],
    ['+61', 'AU'],
    ['+262', 'YT'],
    ['+500', 'FK'],
    ['+592', 'GY'],
    ['+595', 'PY'],
  ])('%s leads to %s first', (dialCode, code) => {
    expect(CountryList.find((country) => country.dialCode === dialCode)?.code).toBe(code);
  });
});

describe('ActivityNames', () => {
  it('has placeholders that can be filled', () => {
    for (const text of Object.values(ActivityNames)) {
      expect(text.replace(/\{\w+\}/g, '')).not.toMatch(/[{}]/);
    }
  });

  it('marks the end of a session by names that no other activity has', () => {
    const { userLogout, sessionTimeout, ...others } = ActivityNames;
    expect(Object.values(others)).not.toContain(userLogout);
    expect(Object.values(others)).not.toContain(sessionTimeout);
  });

  it('repeats no token of a link or an invitation', () => {
    const repeating = Object.entries(ActivityNames)
      .filter(([, sentence]) => sentence.includes('{token}'))
      .map(([name]) => name);
    // A device's registration opens no account.
    expect(repeating).toEqual(['pushNotificationEventsDes']);
  });
});
