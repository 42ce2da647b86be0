import { Component, computed, inject, input, output } from '@angular/core';
import { IonIcon } from '@ionic/angular/ion-icon';
import { addIcons } from 'ionicons';
import { add, chatboxEllipses } from 'ionicons/icons';
import { NewChat } from '../../core/inbox/new-chat';
import { PermissionService } from '../../core/permissions/permission-service';
import { TranslatePipe } from '../../core/ui/translate-pipe';

export interface ActionButtonConfig {
  /** "new-chat" starts a chat by itself; any other button tells its page of the tap. */
  type?: string;
  /** A translation key. */
  label?: string;
  /** File name of the button's picture. */
  icon?: string;
  /** Without it the button does not show. */
  permission?: boolean;
  /** "fab-button" floats over the page's corner; all others are bars at its end. */
  buttonType?: string;
  /** Of the floating button: the name of its icon, or the icon's file with `iconCustom`. */
  buttonIcon?: string;
  iconCustom?: boolean;
  /** Of the floating button: a colour name of the palette. */
  colorTheme?: string;
  customClass?: string;
}

/** The one large action of a page. */
@Component({
  selector: 'app-action-button',
  imports: [IonIcon, TranslatePipe],
  templateUrl: './action-button-component.html',
  styleUrl: './action-button-component.scss',
})
export class ActionButtonComponent {
  readonly button = input<Readonly<ActionButtonConfig>>({});
  readonly buttonClick = output<void>();

  private readonly newChat = inject(NewChat);
  private readonly permissions = inject(PermissionService);

  private readonly isNewChat = computed(() => this.button().type === 'new-chat');
  protected readonly shown = computed<ActionButtonConfig>(() =>
    this.isNewChat()
      ? {
          ...this.button(),
          label: this.button().label ?? 'BUTTONS.START_NEW_CHAT',
          icon: 'new-chat-icon.png',
          permission: this.permissions.showNewMessage(),
        }
      : this.button(),
  );

  constructor() {
    addIcons({ add, chatboxEllipses });
  }

  protected act(): void {
    if (this.isNewChat()) this.newChat.newMessageAction();
    else this.buttonClick.emit();
  }
}
