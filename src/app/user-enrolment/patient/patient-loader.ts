import { Service, inject } from '@angular/core';
import { Observable, firstValueFrom, from } from 'rxjs';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { AppConstants } from '../../core/constants/app-constants';
import { PeopleGraphqlService } from '../../core/graphql/people-graphql-service';
import { mergeRecord } from '../../core/helpers/merge-record';
import { pick } from '../../core/helpers/pick';
import { HttpService } from '../../core/http/http-service';
import { logError } from '../../core/http/log-error';
import { awaited } from '../../core/http/awaited';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { ConcurrentChanges } from '../../core/ui/concurrent-changes';
import { Failures } from '../../core/ui/failures';
import { PatientSearchClient, type UserTag, UserTagsClient, pickUserTags } from '../../patients';
import type { SiteRecord } from '../enrolment.records';
import { KnownPerson } from '../flows/known-person';
import { PatientDraft, StoredPatient, patientDraftOf, withStored } from './patient-drafts';
import type { PatientEntry } from './patient-entry';
import { patientFields } from './patient-fields';

function unite(stored: readonly UserTag[], typed: readonly UserTag[]): UserTag[] {
  return [...stored, ...typed.filter((tag) => stored.every(({ tagId }) => tagId !== tag.tagId))];
}

/** Brings a handed-over patient up to date: whoever handed them over may have a row of long ago. */
@Service()
export class PatientLoader {
  private readonly people = inject(PeopleGraphqlService);
  private readonly http = inject(HttpService);
  private readonly concurrent = inject(ConcurrentChanges);
  private readonly known = inject(KnownPerson);
  private readonly failures = inject(Failures);
  private readonly searches = inject(PatientSearchClient);
  private readonly tags = inject(UserTagsClient);
  private readonly shared = inject(SharedService);
  private readonly tenant = inject(TenantSettings);

  /** False where the servers don't show this patient to the user, which no other try would change. */
  async getPatientData(entry: PatientEntry): Promise<boolean> {
    if (!entry.virtualPatientId) return true;
    // A known patient was picked for what the user had typed.
    const isInputNewer = entry.inviteByAddPatient();
    entry.recordState.set('loading');
    const latest = await this.answerOf(from(this.fetchLatest(entry)));
    if (!latest) {
      entry.recordState.set('failed');
      return latest !== null;
    }

    const { loaded, input } = entry.patientInput();
    entry.patientDetails.set(latest.stored);
    const { record, undone } = mergeRecord(loaded, input, latest.draft, patientFields);
    // Whoever typed before the record was there hears at the save what that would undo.
    const known = isInputNewer ? {} : pick(loaded, ...undone);
    const tags = isInputNewer ? unite(latest.draft.tags, input.tags) : record.tags;
    entry.renewPatient({ ...latest.draft, ...known }, { ...record, tags });
    if (this.tenant.isMultiAdmissionsEnabled) await this.getAllAdmissionSites(entry);
    await this.nameTags(entry);
    entry.recordState.set('ready');
    return true;
  }

  /** For each save: false if it would undo somebody else's changes, or if nobody can tell. */
  async maySave(entry: PatientEntry): Promise<boolean> {
    // Who edits a patient has said whom.
    const isEdited = !entry.start.isInvitePage && !entry.inviteByAddPatient();
    if (!isEdited && !(await this.known.settle(entry))) return false;
    if (!entry.virtualPatientId) return true;
    const { loaded, input } = entry.patientInput();
    const fetched = await this.failures.answerOf(this.fetchLatest(entry));
    if (!fetched) return false;
    const { stored, draft } = fetched;
    const latest = {
      ...draft,
      tags: draft.tags.map((tag) => loaded.tags.find(({ tagId }) => tagId === tag.tagId) ?? tag),
      // The form may have begun with the site of an admission.
      ...(stored.siteId === entry.patientDetails()?.siteId && { siteIds: loaded.siteIds }),
    };
    const merged = await this.concurrent.merge({ loaded, input, latest, ...patientFields });
    if (!merged) return false;
    entry.patientDetails.set(stored);
    entry.renewPatient(latest, merged);
    return true;
  }

  /** The record, and the form as the server would fill it now. */
  private async fetchLatest(
    entry: PatientEntry,
  ): Promise<{ stored: StoredPatient; draft: PatientDraft } | null> {
    const answer = await firstValueFrom(
      this.people.patientDetails<StoredPatient>(
        {
          sessionToken: this.shared.userData()?.authenticationToken ?? '',
          patientUsersId: Number(entry.virtualPatientId),
        },
        awaited,
      ),
    );
    const stored = answer.data.getSessionTenant?.patientUsers?.[0];
    if (!stored) return null;
    const name = `${stored.firstName ?? ''} ${stored.lastName ?? ''}`;
    const row = await this.searches.findRow(entry.virtualPatientId, name);
    // A save would undo what nobody knows of them.
    if (!row && !entry.record) return null;
    if (row) entry.renewUserName(row);
    const { loaded } = entry.patientInput();
    const { isCaregiverSignup, showPrefilled } = loaded;
    const draft = { ...(row ? patientDraftOf(row) : loaded), isCaregiverSignup, showPrefilled };
    return { stored, draft: withStored(draft, stored, entry.inputDisable) };
  }

  private async getAllAdmissionSites(entry: PatientEntry): Promise<void> {
    const reply = await this.answerOf(
      this.http.doPost<{ content?: SiteRecord[] }>({
        endpoint: ApiEndpoints.getAdmissionSitesEndPoint,
        payload: { patientIds: [entry.virtualPatientId] },
      }),
    );
    const sites = (reply?.content ?? []).map((row) => ({
      id: Number(row.siteId),
      name: row.siteName,
    }));
    // An admission may be over, or one of several: the patient belongs to the stored sites.
    const stored = entry.patientInput().loaded.siteIds;
    const isOffered = (id: number) => sites.some((site) => site.id === id);
    const others = (this.shared.userData()?.mySites ?? []).filter(
      ({ id }) => stored.includes(Number(id)) && !isOffered(Number(id)),
    );
    entry.admissionSites.set([...others, ...sites]);
    if (!sites[0] || stored.length || entry.inputDisable) return;
    const siteIds = [sites[0].id];
    entry.fillPatient((draft) => ({ ...draft, siteIds }));
  }

  /** The details page has usually fetched the names already. */
  private async nameTags(entry: PatientEntry): Promise<void> {
    const userTags = entry
      .patientInput()
      .loaded.tags.map(({ tagId }) => tagId)
      .join(',');
    if (!userTags) return;
    let named = entry.context?.selectedTag ?? [];
    if (named.length === 0) {
      const rows = await this.answerOf(this.tags.getUserTags('', AppConstants.patientGroupId));
      named = pickUserTags(userTags, rows ?? []);
    }
    entry.fillPatient((draft) => ({
      ...draft,
      tags: draft.tags.map((tag) => ({
        ...(named.find(({ tagId }) => tagId === tag.tagId) ?? tag),
      })),
    }));
  }

  private answerOf<Reply>(request: Observable<Reply>): Promise<Reply | undefined> {
    return firstValueFrom(request).catch((error: unknown) => {
      logError(error);
      return undefined;
    });
  }
}
