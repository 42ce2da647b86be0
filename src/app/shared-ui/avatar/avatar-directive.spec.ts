/*
 * Tests the choice of a picture's address as a plain function, then the directive on an image
 * inside a small host. The failed load is an `error` event dispatched by hand, so no picture has
 * to be fetched.
 */
import { Component, input } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { environment } from '../../../environments/environment';
import { AvatarDirective } from './avatar-directive';
import { AvatarChoice, getAvatarSrc } from './avatar-src';

const folder = `${environment.apiBasePath}/avatars/`;

// The rows show what outranks what: a masked thread ignores the file it is given, a word such as
// "patient" picks a default picture, and the text "null" counts as no picture. User type "4" works
// as a string too.
it.each<[AvatarChoice, string]>([
  [{ avatar: 'a.png', messageCategory: 'masked' }, 'assets/icon/chat/masked-message-icon.png'],
  [{ avatar: 'https://x.test/a.png', messageCategory: 'general' }, 'https://x.test/a.png'],
  [{ avatar: 'a.png', hasFullAvatarUrl: false }, `${folder}a.png`],
  [{ avatar: 'a.png', hasFullAvatarUrl: false, thumbnail: true }, `${folder}thumbs/a.png`],
  [{ avatar: 'patient', userType: 1 }, `${folder}profile-pic-patient.png`],
  [{ avatar: 'clinician', userType: 3 }, `${folder}profile-pic-clinician.png`],
  [{ avatar: '', userType: '4' }, `${folder}profile-pic-patient.png`],
  [{ avatar: 'null' }, `${folder}profile-pic-clinician.png`],
])('the picture of %j', (choice, expected) => {
  expect(getAvatarSrc(choice)).toBe(expected);
});

@Component({ imports: [AvatarDirective], template: '<img appAvatar alt="" [avatar]="url()" />' })
class Host {
  readonly url = input('https://x.test/gone.png');
}

it('replaces a picture that fails, until another one is given', async () => {
  const fixture = TestBed.createComponent(Host);
  await fixture.whenStable();
  const image = (fixture.nativeElement as HTMLElement).querySelector('img')!;
  image.dispatchEvent(new Event('error'));
  await fixture.whenStable();
  // Reads the attribute, since the `src` property would give this relative path back as an
  // absolute URL.
  expect(image.getAttribute('src')).toBe('assets/images/file-404.png');

  // A changed address makes the directive compute its source again, which drops the replacement.
  fixture.componentRef.setInput('url', 'https://x.test/new.png');
  await fixture.whenStable();
  expect(image.src).toBe('https://x.test/new.png');
});
