/*
 * Offers the available notification tones in a modal and plays the tapped one. The choice comes in
 * through the model, changes with each tap and goes back to the opener as the result of closing.
 * One function that ends the current sound is kept at a time, and it is called before the next
 * tone and when the component goes away.
 */
import { Component, DestroyRef, inject, model } from '@angular/core';
import { IonContent } from '@ionic/angular/ion-content';
import { AppConstants } from '../../../core/constants/app-constants';
import { ServerPaths } from '../../../core/constants/server-paths';
import { Sounds } from '../../../core/device/sounds';
import { Modals } from '../../../core/ui/modals';
import { TextService } from '../../../core/ui/text-service';
import { TranslatePipe } from '../../../core/ui/translate-pipe';
import { HeaderPlainComponent } from '../../../shared-ui/header/header-plain-component';

export function toneLabel(name: string, texts: TextService): string {
  // The non-breaking space keeps the default mark on the same line as the end of the name.
  return name === AppConstants.defaultNotificationSound
    ? `${name}\u00a0(${texts.translate('LABELS.DEFAULT')})`
    : name;
}

/** Plays each tone that is tapped. There is no button to confirm: closing takes the choice. */
@Component({
  selector: 'app-choose-notification',
  imports: [HeaderPlainComponent, IonContent, TranslatePipe],
  template: `
    <app-header-plain headerTitle="TITLES.NOTIFICATION_SOUNDS" (close)="cancel()" />
    <ion-content>
      <div class="column">
        <div role="radiogroup" [attr.aria-label]="'TITLES.NOTIFICATION_SOUNDS' | translate">
          @for (tone of notificationsList; track tone.name) {
            <label>
              {{ tone.label }}
              <input
                type="radio"
                name="notification-sound"
                [value]="tone.name"
                [checked]="tone.name === selectedNotification()"
                (click)="chooseNotification(tone)"
              />
            </label>
          }
        </div>
      </div>
    </ion-content>
  `,
  styles: `
    @use 'card-styles' as card;

    .column {
      @include card.column;
    }
    [role='radiogroup'] {
      @include card.rows;
    }
    label {
      @include card.row;
      @include card.pressable;
    }
    input {
      width: 20px;
      height: 20px;
      margin-inline-start: auto;
      accent-color: var(--ion-color-primary);
    }
  `,
})
export class ChooseNotificationComponent {
  /**
   * Starts with the opener's value, so closing without a tap gives that same tone back.
   */
  readonly selectedNotification = model.required<string>();

  private readonly modals = inject(Modals);
  private readonly texts = inject(TextService);
  private readonly sounds = inject(Sounds);
  /**
   * Does nothing until a tone has been played, so the first tap and an early close can call it
   * without a check.
   */
  private endSound = () => {};

  /**
   * Tones without a truthy status are left out. The labels need the text service, so this field
   * has to stay below it.
   */
  protected readonly notificationsList = AppConstants.notificationSoundList
    .filter(({ status }) => status)
    .map((tone) => ({ ...tone, label: toneLabel(tone.name, this.texts) }));

  constructor() {
    // The arrow function looks up endSound at the time of destruction. Passing the field itself
    // would register the empty function it holds now.
    inject(DestroyRef).onDestroy(() => this.endSound());
  }

  protected chooseNotification({ name, url }: { name: string; url: string }): void {
    this.selectedNotification.set(name);
    // Ends the previous tone before its handle is overwritten; otherwise two would overlap and the
    // first could no longer be stopped from here. Tapping the selected tone again starts it over.
    this.endSound();
    this.endSound = this.sounds.play(ServerPaths.audioSrc + url);
  }

  protected cancel(): void {
    // Despite the method's name, the selection is handed back and not dropped.
    void this.modals.close({ selectedNotification: this.selectedNotification() });
  }
}
