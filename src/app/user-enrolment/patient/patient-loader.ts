import { Service, inject } from '@angular/core';
import { Observable, firstValueFrom } from 'rxjs';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { AppConstants } from '../../core/constants/app-constants';
import { PeopleGraphqlService } from '../../core/graphql/people-graphql-service';
import { ErrorReporter } from '../../core/http/error-reporter';
import { HttpService } from '../../core/http/http-service';
import { BusyOverlay } from '../../core/state/busy-overlay';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { UserTagsClient, pickUserTags } from '../../patients';
import type { SiteRecord } from '../enrolment.records';
import { StoredPatient, withStored } from './patient-drafts';
import type { PatientEntry } from './patient-entry';

/** Completes a handed-over patient with what only the server knows. */
@Service()
export class PatientLoader {
  private readonly people = inject(PeopleGraphqlService);
  private readonly http = inject(HttpService);
  private readonly overlay = inject(BusyOverlay);
  private readonly tags = inject(UserTagsClient);
  private readonly shared = inject(SharedService);
  private readonly tenant = inject(TenantSettings);
  private readonly errors = inject(ErrorReporter);

  async getPatientData(entry: PatientEntry): Promise<void> {
    if (!entry.virtualPatientId) return;
    entry.recordState.set('loading');
    const answer = await this.answerOf(
      this.people
        .patientDetails<StoredPatient>({
          sessionToken: this.shared.userData()?.authenticationToken ?? '',
          patientUsersId: Number(entry.virtualPatientId),
        })
        .pipe(this.overlay.duringRequest()),
    );
    const stored = answer?.data.getSessionTenant?.patientUsers?.[0];
    if (!stored) return entry.recordState.set('failed');

    entry.patientDetails.set(stored);
    entry.fillPatient((draft) => withStored(draft, stored, entry.inputDisable));
    if (this.tenant.isMultiAdmissionsEnabled) await this.getAllAdmissionSites(entry);
    await this.nameTags(entry);
    entry.recordState.set('ready');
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
    entry.admissionSites.set(sites);
    // A locked picker keeps the stored sites: nobody could put a lost one back.
    if (!sites[0] || entry.inputDisable) return;
    const siteIds = [sites[0].id];
    entry.fillPatient((draft) => ({ ...draft, siteIds }));
  }

  /** The details page has usually fetched the names already. */
  private async nameTags(entry: PatientEntry): Promise<void> {
    const userTags = entry.record?.userTags;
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
      this.errors.errorHandler(error);
      return undefined;
    });
  }
}
