/*
 * Builds the validation and read-only rules that the profile form applies to its draft. The rules
 * read the user and the view through functions, so they follow a changed record instead of a copy
 * taken at the start. Name, phone and absence are compared with what is stored, and a value left
 * as it was passes.
 */
import { MAX_LENGTH, metadata, readonly, schema, validate } from '@angular/forms/signals';
import { AppConstants } from '../../core/constants/app-constants';
import { isBlank } from '../../core/helpers/blank';
import { requireText } from '../../core/helpers/validators';
import { isPhoneNumber } from '../../shared-ui/field/phone-digits';
import type { ProfileDraft } from './profile-draft';
import type { ProfileUser } from './profile-user';
import type { ProfileView } from './profile-view';
import { absenceOf, isAbsenceSavable, isSetUnseen, maxStatusLength } from './settings/absence';

const { emailPattern } = AppConstants.validationPattern;

/** What a save needs. Fields that the user can't change are not asked. */
export const profileSchema = (user: () => ProfileUser, view: () => ProfileView, zone: string) =>
  schema<ProfileDraft>((path) => {
    for (const name of [path.displayName, path.firstName, path.lastName]) {
      // A read-only field is not validated, so a patient without a last name can still save.
      validate(name, requireText('ERROR_MESSAGES.REQUIRED_TEXT'));
      readonly(name, { when: () => view().isPatient });
    }

    // Stored ones may come from another system. Whoever only switches off a sound needn't mend them.
    validate(path.name, ({ value }) =>
      value() === (user().username ?? '') || emailPattern.test(value())
        ? null
        : { kind: 'pattern', message: 'VALIDATION_MESSAGES.INVALID_EMAIL' },
    );
    // An empty phone passes. The stored number goes through String because the comparison is
    // strict.
    validate(path.phone, ({ value }) =>
      value() === String(user().mobile ?? '') || !value() || isPhoneNumber(value())
        ? null
        : { kind: 'pattern', message: 'VALIDATION_MESSAGES.PLEASE_ENTER_VALID_MOBILE_NUMBER' },
    );

    readonly(path.zip, { when: () => view().isZipLocked });
    // Asked only of a patient whose names are joined and who has no caregiver_userid.
    validate(path.zip, ({ value }) =>
      !view().displayNameFieldStatus && view().showsZip && isBlank(value())
        ? { kind: 'zip', message: 'VALIDATION_MESSAGES.INVALID_ZIP' }
        : null,
    );
    validate(path.selectedSiteIds, ({ value }) =>
      view().showSiteSelection && !value()?.length
        ? { kind: 'site', message: 'VALIDATION_MESSAGES.SITE_REQUIRED' }
        : null,
    );

    // Typing ends there, and a longer text that is stored stays as it is.
    metadata(path.absence.statusMessage, MAX_LENGTH, () => maxStatusLength);
    // An absence that is switched off and has no message passes, even with a half-filled period.
    validate(path.absence, ({ value }) =>
      isAbsenceSavable(value())
        ? null
        : { kind: 'period', message: 'VALIDATION_MESSAGES.OUT_OF_OFFICE_REQUIRED' },
    );
    // Stored times are converted to the same zone first, so an untouched absence that has ended
    // doesn't block other changes.
    validate(path.absence, ({ value }) =>
      isSetUnseen(value(), absenceOf(user().oooInfo, zone))
        ? { kind: 'over', message: 'VALIDATION_MESSAGES.OUT_OF_OFFICE_OVER' }
        : null,
    );
  });
