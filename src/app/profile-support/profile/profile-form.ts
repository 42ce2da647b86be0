/*
 * Keeps the profile as an editable draft and saves it without overwriting what was changed
 * elsewhere. Two copies drive it: the values bound to the form, and the stored draft they are
 * measured against. `change` touches the first, `load` touches both, and `restart` builds both
 * anew. A save validates, fetches the latest record, merges, sends the update and then carries the
 * result into the stored draft and the session. A step that yields nothing ends the save with the
 * typed values still in place.
 */
import { Injectable, computed, inject, signal } from '@angular/core';
import { form } from '@angular/forms/signals';
import { ActivityService } from '../../core/activity/activity-service';
import { ActivityNames } from '../../core/constants/activity-names';
import { AppConstants } from '../../core/constants/app-constants';
import { PeopleGraphqlService } from '../../core/graphql/people-graphql-service';
import { isPresent } from '../../core/helpers/blank';
import { isSameRecord } from '../../core/helpers/objects';
import { oneAtATime } from '../../core/helpers/one-at-a-time';
import { escapeHtml } from '../../core/helpers/escape-html';
import { pick } from '../../core/helpers/pick';
import { signsInWithAddress } from '../../core/people/sign-in-name';
import { renameOnDevice } from '../../core/session/remembered-names';
import { SessionService } from '../../core/session/session-service';
import { CommonService } from '../../core/ui/common-service';
import { ConcurrentChanges } from '../../core/ui/concurrent-changes';
import { Failures } from '../../core/ui/failures';
import { TextService } from '../../core/ui/text-service';
import { injectPageUser } from '../shared/page-user';
import { ProfileDraft, draftOf, savedFields, updateRecord } from './profile-draft';
import { profileFields } from './profile-fields';
import { profileSchema } from './profile-schema';
import { ProfileUser } from './profile-user';
import { profileView } from './profile-view';

interface UpdateReply {
  /**
   * Compared with the success constant; other text is shown to the user as the reason for the
   * failure.
   */
  updateStatus?: string | null;
  savedUserSignature?: string | null;
}

/** The page's one form. It outlives the segments, which each show a part of it. */
@Injectable()
export class ProfileForm {
  private readonly activity = inject(ActivityService);
  private readonly common = inject(CommonService);
  private readonly concurrent = inject(ConcurrentChanges);
  private readonly failures = inject(Failures);
  private readonly people = inject(PeopleGraphqlService);
  private readonly session = inject(SessionService);
  private readonly texts = inject(TextService);
  private readonly zone = Intl.DateTimeFormat().resolvedOptions().timeZone;

  readonly userDetails = injectPageUser<ProfileUser>();
  readonly view = computed(() => profileView(this.userDetails()));

  /**
   * Initializers run from top to bottom, so the user and the zone must be declared above this.
   */
  private readonly values = signal(draftOf(this.userDetails(), this.zone));
  readonly draft = this.values.asReadonly();
  /**
   * The form writes into `values` itself, so typed input and calls of `change` end up in the same
   * signal.
   */
  readonly userUpdateForm = form(
    this.values,
    profileSchema(this.userDetails, this.view, this.zone),
  );

  /** The draft as it was read from the user's record or last saved. */
  private stored = this.values();

  isChanged(): boolean {
    return !isSameRecord(this.values(), this.stored);
  }

  change(fields: Partial<ProfileDraft>): void {
    this.values.update((draft) => ({ ...draft, ...fields }));
  }

  /** Takes over what is stored, which is no change of the user's. */
  load(fields: Partial<ProfileDraft>): void {
    // Both copies get the same fields, so they add nothing to `isChanged()`. Edits in other fields
    // still count.
    this.stored = { ...this.stored, ...fields };
    this.change(fields);
  }

  /**
   * For each visit: the page may be an earlier one's, whose changes were given up. The site selector
   * tells only once what it starts with.
   */
  restart(): void {
    // `draftOf` would set the sites back to null, and the selector would not fill them a second
    // time.
    const { selectedSiteIds } = this.stored;
    this.stored = { ...draftOf(this.userDetails(), this.zone), selectedSiteIds };
    this.userUpdateForm().reset(this.stored);
  }

  readonly updateUserDetails = oneAtATime(async () => {
    // Read before anything is awaited, so the save works on the values that were validated and on
    // the user as they were before it.
    const [draft, user, view] = [this.draft(), this.userDetails(), this.view()];
    if (!this.validateForm()) return;

    const latest = await this.fetchLatest();
    const merged = latest && (await this.merge(draft, latest));
    if (!merged) return;
    // Built against the fetched record, not the page's: whether the signature is new or a ZIP code
    // may be sent depends on what the server holds now.
    const update = updateRecord(merged, latest, view, this.zone);
    this.session.setSelectedSites(merged.selectedSiteIds ?? []);
    const answer = await this.failures.answerOf(this.people.updateUser<UpdateReply | null>(update));
    if (!answer) return;

    const reply = answer.data.updateUser;
    if (reply?.updateStatus === AppConstants.success) {
      // The phone is taken in the form in which it was sent, so the form shows what was stored.
      const saved = { ...merged, phone: update.mobile };
      // From here `isChanged()` is false until the next edit.
      this.load(saved);
      this.track(ActivityNames.updateUserProfile, ActivityNames.updateUserProfileDescription);
      // Needs the old address to find the remembered name, hence `user` from before the save.
      if (signsInWithAddress(user)) renameOnDevice(user.username ?? '', update.name);
      // The later spread wins. `savedFields` leaves out the signature, its switch and the ZIP code
      // where the update didn't set them, and then the values just fetched from the server stand.
      this.session.resetSessionProfileData(user, {
        ...pick(latest, 'savedUserSignature', 'useSavedSign', 'zip'),
        ...savedFields(update, user, isPresent(reply.savedUserSignature)),
      });
      this.common.showMessage('SUCCESS_MESSAGES.UPDATE_USER_DETAILS');
    } else {
      this.track(ActivityNames.updateUserProfileFailed, ActivityNames.updateUserProfileFailedDes);
      const lead = this.texts.translate('ERROR_MESSAGES.UPDATE_USER_DETAILS_FAILED_DUE_TO');
      // The status is the server's text inside a message, so markup in it has to appear as plain
      // characters.
      this.common.showMessage(lead + escapeHtml(reply?.updateStatus));
    }
  });

  /** Tells the first thing that bars the save: it may stand in another segment. */
  private validateForm(): boolean {
    const state = this.userUpdateForm();
    const [problem] = state.errorSummary();
    if (!problem) return true;
    state.markAsTouched();
    // A missing value gets one general text, since the field may be out of sight; other problems
    // bring their own message.
    const isMissing = problem.kind === 'required';
    this.common.showMessage(
      isMissing ? 'VALIDATION_MESSAGES.REQUIRED_FIELDS' : (problem.message ?? ''),
    );
    return false;
  }

  /** The session's record is as old as the page, and the user may have another device. */
  private async fetchLatest(): Promise<ProfileUser | undefined> {
    const reply = await this.failures.answerOf(this.session.getSessionData());
    // A reply can arrive without a record in it. That is reported here, and the undefined result
    // makes the caller stop.
    if (reply && !reply.response) this.failures.show();
    return reply?.response;
  }

  private merge(input: ProfileDraft, user: ProfileUser): Promise<ProfileDraft | undefined> {
    const loaded = this.stored;
    // Without a filter of their own the user has all their sites, so those stand in for it.
    const sites = user.defaultSitesFilter ?? user.mySites ?? [];
    // While the selector has not reported, `loaded` holds null. Null is then used for the latest
    // too, so that the sites don't look changed on another device.
    const selectedSiteIds = loaded.selectedSiteIds && sites.map(({ id }) => id);
    const latest = { ...draftOf(user, this.zone), selectedSiteIds };
    // Once there is one, only the clinic changes it.
    const { zip } = isPresent(user.zip) ? latest : input;
    // A three-way merge: `loaded` is the common start, `input` the user's version and `latest` the
    // server's. With a stored ZIP code of '10004', input and latest both carry it, so it can't
    // become a conflict.
    return this.concurrent.merge({ loaded, input: { ...input, zip }, latest, ...profileFields });
  }

  private track(name: string, desConstant: string): void {
    // On success this runs before the session's record is reset, so the name reported is the one
    // from before the save.
    const { displayName } = this.userDetails();
    this.activity.trackActivity({
      type: ActivityNames.manageUser,
      name,
      des: { data: { displayName }, desConstant },
    });
  }
}
