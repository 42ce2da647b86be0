import { Service, inject } from '@angular/core';
import { AppConstants } from '../constants/app-constants';
import { ConfigKeys } from '../constants/config-keys';
import { isBlank, isTrueValue } from '../helpers/blank';
import { isConfigTrue } from '../helpers/config-flag';
import { SharedService } from '../state/shared-service';
import { TenantSettings } from '../state/tenant-settings';
import { getPatientDisplayName } from '../ui/display-names';
import { TextService } from '../ui/text-service';
import {
  RecipientRecord,
  isOptedIn,
  isReachable,
  shapeRecipient,
  shownBirthDate,
} from './recipients';

export interface RecipientOptions {
  /** Tenant role ids whose alternate contacts may sign: a list, or as text "1,2". */
  signatureByRoles?: unknown;
}

const { signatureRequestActionType: actionTypes } = AppConstants;

/** Who can be chosen as a recipient, and how such people are listed. */
@Service()
export class UserService {
  private readonly shared = inject(SharedService);
  private readonly tenant = inject(TenantSettings);
  private readonly texts = inject(TextService);

  /** Whether a message would reach somebody who is not in the app. */
  readonly isUserContactable = (user: RecipientRecord | null | undefined): boolean =>
    !!user && isReachable(user, this.sendsLinks);

  /** The servers may know an address, but without an account a form only comes as a link. */
  readonly canGetForm = (user: RecipientRecord): boolean =>
    isConfigTrue(user.password) || (this.sendsLinks && this.isUserContactable(user));

  isContactOptedIn(user: RecipientRecord): boolean {
    return isOptedIn(user);
  }

  /** What an empty list of recipients says; `isAdding` while a new patient can be added from there. */
  showCommonMessage(isAdding: boolean, searchText = '', offersSearch = true): string {
    if (isAdding) return this.texts.translate('MESSAGES.NO_MATCHES_FOUND');
    if (searchText || !offersSearch) return this.texts.translate('MESSAGES.NO_ITEM_FOUND');
    return this.texts.translate('MESSAGES.SEARCH_FOR_RECIPIENTS');
  }

  /** Shapes a found list for the chooser; `actionType` says what the people are chosen for. */
  transformUserList<Row extends RecipientRecord>(
    users: readonly Row[] | null | undefined,
    actionType: string,
    options: RecipientOptions = {},
  ): Promise<Row[]> {
    return Promise.resolve(isBlank(users) ? [] : this.shape(users, actionType, options));
  }

  /** Chats have links of their own. */
  get sendsLinks(): boolean {
    return this.tenant.isEnableConfig(ConfigKeys.enableApplessModel);
  }

  private shape<Row extends RecipientRecord>(
    users: readonly Row[],
    actionType: string,
    { signatureByRoles }: RecipientOptions,
  ): Row[] {
    const self = Number(this.shared.userData()?.userId);
    const others = users.filter(({ userId }) => Number(userId) !== self);
    if (actionType === actionTypes.onBehalf) {
      return others.map((user) => ({
        ...user,
        id: user.userId,
        dateOfBirth: shownBirthDate(user),
      }));
    }
    if (actionType !== actionTypes.recipients) return [...users];

    const rules = {
      sendsLinks: this.sendsLinks,
      verifiesContacts: this.tenant.isEnableConfig(ConfigKeys.enableVerificationOfCellAndMobile),
      hasAlternateContacts:
        this.tenant.getConfigValue(ConfigKeys.defaultPatientsWorkflow) ===
        AppConstants.workflowAlternateContact,
      signatureByRoles,
    };
    return others.map((user) => {
      const shaped = shapeRecipient(user, rules);
      return { ...shaped, displayText: this.label(shaped) };
    });
  }

  private label(user: RecipientRecord): string {
    const hasNoAccount =
      isTrueValue(user.isVirtual) || String(user.passwordStatus) === AppConstants.falseAsString;
    const kind = hasNoAccount ? AppConstants.showVirtualUser : AppConstants.enrolledUser;
    return `${getPatientDisplayName(this.texts, user, AppConstants.recipient)} (${kind})`;
  }
}
