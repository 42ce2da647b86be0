/*
 * Checks PlatformInfo against the names that a stubbed Ionic Platform answers, one row for each
 * kind of device. The browser on an iPhone has "ios" among its names and still counts as "web",
 * because "hybrid" is missing.
 */
import { TestBed } from '@angular/core/testing';
import { Platform } from '@ionic/angular/platform';
import { PlatformInfo } from './platform-info';

describe('PlatformInfo', () => {
  it.each([
    ['the phone app on an iPad', ['ipad', 'ios', 'capacitor', 'mobile', 'hybrid'], 'ios', true],
    ['the phone app on Android', ['android', 'capacitor', 'mobile', 'hybrid'], 'android', true],
    ["an iPhone's browser", ['iphone', 'ios', 'mobile', 'mobileweb'], 'web', false],
    ['a computer', ['desktop'], 'web', false],
  ])('knows %s', (_, names, platformValue, isNative) => {
    TestBed.configureTestingModule({
      providers: [{ provide: Platform, useValue: { platforms: () => names } }],
    });
    // PlatformInfo reads the names once, while it is built, so the stub must be in place before
    // this.
    const info = TestBed.inject(PlatformInfo);
    expect(info).toMatchObject({ platformValue, isNative, platforms: names.join('-') });
  });
});
