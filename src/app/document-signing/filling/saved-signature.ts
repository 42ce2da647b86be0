/*
 * Supplies a signature for a field, either the one in the user's profile or a new one from the
 * pad. Whether the profile takes part depends on a tenant setting and on a flag in session
 * storage, which enableSaveSignWorkFlow has to write first. Answers to the questions are kept in
 * confirmSaveSignToProfile and in the shared user data, so later calls build on them. Saving to
 * the server runs in the background and does not hold up signing.
 */
import { Injectable, inject } from '@angular/core';
import { ConfigKeys } from '../../core/constants/config-keys';
import { SignatureConstants } from '../../core/constants/signature-constants';
import { storageKeys } from '../../core/constants/storage-keys';
import { PeopleGraphqlService } from '../../core/graphql/people-graphql-service';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { Failures } from '../../core/ui/failures';
import { Questions } from '../../core/ui/questions';
import { SignatureModal } from '../../shared-ui/signature/signature-modal';
import { PageOrientation } from '../page/page-orientation';
import { yesOrNo } from '../page/yes-or-no';

/**
 * Taken off before a signature is saved and put back before it is used.
 */
const { signReplaceValue: prefix } = SignatureConstants;

export interface GivenSignature {
  /** A PNG data URL. */
  image: string;
  isDrawn: boolean;
}

/** Gets a signature from the user's profile or from the pad, and keeps the profile up to date. */
@Injectable()
export class SavedSignature {
  private readonly failures = inject(Failures);
  private readonly orientation = inject(PageOrientation);
  private readonly pad = inject(SignatureModal);
  private readonly people = inject(PeopleGraphqlService);
  private readonly questions = inject(Questions);
  private readonly shared = inject(SharedService);
  private readonly tenant = inject(TenantSettings);

  /** Whether to ask before the profile's signature is used or saved. */
  confirmSaveSignToProfile = false;

  enableSaveSignWorkFlow(isUserSigning: boolean): void {
    // Session storage holds strings, hence the comparison with 'true' in obtain; a missing entry
    // counts as no.
    sessionStorage.setItem(storageKeys.enableSaveSignFlow, JSON.stringify(Boolean(isUserSigning)));
  }

  /**
   * Gives undefined when the pad yields no image or the question about the saved signature stays
   * unanswered.
   */
  async obtain(): Promise<GivenSignature | undefined> {
    const isOffered =
      this.tenant.isEnableConfig(ConfigKeys.enableSaveSignatureToProfile) &&
      sessionStorage.getItem(storageKeys.enableSaveSignFlow) === 'true';
    const saved = this.shared.userData()?.savedUserSignature;
    if (isOffered && saved) {
      const isUsed = await this.showLoadSignature();
      if (isUsed === undefined) return undefined;
      // Removing the prefix first keeps it from appearing twice if the stored value already has
      // it.
      if (isUsed) return { image: prefix + saved.replace(prefix, ''), isDrawn: false };
    }

    const image = await this.pad.presentSignatureModal();
    // Comes before the check for an image, so the orientation is locked after a cancelled pad too.
    void this.orientation.lockDeviceOrientation();
    if (!image) return undefined;
    // Whatever the answer, or without one, the drawn image is still returned.
    if (isOffered && !saved && this.confirmSaveSignToProfile) await this.offerToSave(image);
    return { image, isDrawn: true };
  }

  private async showLoadSignature(): Promise<boolean | undefined> {
    // Without a question the user's earlier choice holds; if there is none, this is false and the
    // pad opens.
    if (!this.confirmSaveSignToProfile) return this.shared.userData()?.useSavedSign === true;
    const useSavedSign = await this.questions.ask({
      header: 'LABELS.LOAD_SIGNATURE',
      message: 'MESSAGES.DO_YOU_WANT_USE_SAVED_SIGNATURE',
      choices: yesOrNo,
      mustBeAnswered: true,
    });
    // After a no the pad opens, which would lie over the ring or the login page.
    if (useSavedSign === undefined) return undefined;
    // The question is not repeated: the next call finds this off and reads the choice stored in
    // the user data.
    this.confirmSaveSignToProfile = false;
    this.shared.userData.update((user) => user && { ...user, useSavedSign });
    void this.saveSignatureToProfile('', useSavedSign);
    return useSavedSign;
  }

  private async offerToSave(image: string): Promise<void> {
    const isKept = await this.questions.ask({
      header: 'LABELS.SAVE_SIGNATURE',
      message: 'MESSAGES.WOULD_YOU_SAVE_SIGNATURE',
      choices: yesOrNo,
      mustBeAnswered: true,
    });
    if (isKept === undefined) return;
    // A no also stops further offers until the flag is set again; after a yes it stays on, so the
    // saved signature is asked about before its first use.
    this.confirmSaveSignToProfile = isKept;
    const kept = this.confirmSaveSignToProfile ? image.replace(prefix, '') : '';
    void this.saveSignatureToProfile(kept);
  }

  private async saveSignatureToProfile(image: string, useSavedSign?: boolean): Promise<void> {
    const update = { useSavedSign, encodedUserSignature: image, removeIsCaregiverKey: true };
    const answer = await this.failures.answerOf(this.people.updateUser(update));
    // A call that only records the choice passes an empty image with useSavedSign set, and must
    // not wipe the signature held in the user data. A failed save leaves that data alone as well.
    if (answer?.data.updateUser && (image || useSavedSign === undefined)) {
      this.shared.userData.update((user) => user && { ...user, savedUserSignature: image });
    }
  }
}
