import { Directive, computed, input, linkedSignal } from '@angular/core';
import { fileNotFoundImage } from '../../core/constants/enumerations';
import { AvatarChoice, getAvatarSrc } from './avatar-src';

/** Gives an image the picture of a person or of a kind of thread; it sets `src` by itself. */
@Directive({
  selector: 'img[appAvatar]',
  exportAs: 'avatarDirective',
  host: { '[src]': 'avatarSrc()', '(error)': 'onImageError()' },
})
export class AvatarDirective {
  readonly avatar = input<AvatarChoice['avatar']>();
  readonly messageCategory = input<AvatarChoice['messageCategory']>();
  readonly userType = input<AvatarChoice['userType']>();
  readonly hasFullAvatarUrl = input(true);
  readonly thumbnail = input(false);

  private readonly wanted = computed(() =>
    getAvatarSrc({
      avatar: this.avatar(),
      messageCategory: this.messageCategory(),
      userType: this.userType(),
      hasFullAvatarUrl: this.hasFullAvatarUrl(),
      thumbnail: this.thumbnail(),
    }),
  );
  private readonly shown = linkedSignal(() => this.wanted());

  readonly avatarSrc = this.shown.asReadonly();

  /** Should the replacement fail too, nothing changes, so the browser doesn't ask without end. */
  onImageError(): void {
    this.shown.set(fileNotFoundImage);
  }
}
