/*
 * Gives callers one entry to the enrolment requests and passes each call on to a client, the
 * duplicate check or the submission chain. Calls that go straight to a client are mostly wrapped
 * in Failures.answerOf, which turns a request into a promise.
 */
import { Service, inject } from '@angular/core';
import { Failures } from '../core/ui/failures';
import { ContactLinkClient } from './clients/contact-link-client';
import { UserClient } from './clients/user-client';
import type {
  AlternateContactSaveRequest,
  InviteTab,
  NotificationEmailData,
  UserCheckRequest,
  VirtualPatientRequest,
} from './enrolment.records';
import { DuplicateCheck } from './flows/duplicate-check';
import type { Invitation } from './flows/invitation';
import { ChainStart, SubmissionChain } from './flows/submission-chain';

/**
 * Joins the checks, the submission chain and the clients, and keeps nothing between two calls. A
 * promise that answers `undefined` stands for a failed request, of which the user has been told.
 */
@Service()
export class InviteUserService {
  private readonly users = inject(UserClient);
  private readonly links = inject(ContactLinkClient);
  private readonly duplicates = inject(DuplicateCheck);
  private readonly chain = inject(SubmissionChain);
  private readonly failures = inject(Failures);

  checkUserExists(request: UserCheckRequest) {
    return this.failures.answerOf(this.users.checkUserExists(request));
  }

  checkPatientForCaregiver(request: UserCheckRequest) {
    return this.failures.answerOf(this.users.checkPatientForCaregiver(request));
  }

  checkUserDuplicates(invitation: Invitation) {
    return this.duplicates.checkUserDuplicates(invitation);
  }

  saveVirtualPatient(request: VirtualPatientRequest) {
    return this.failures.answerOf(this.users.saveVirtualPatient(request));
  }

  createAlternateContact(request: AlternateContactSaveRequest) {
    return this.failures.answerOf(this.links.createAlternateContact(request));
  }

  /**
   * Undefined also when the request succeeded but neither the user nor the clinic has a code for
   * this kind.
   */
  getDefaultReferralTokens(tab: InviteTab) {
    return this.chain.getDefaultReferralTokens(tab);
  }

  /**
   * Answers with a boolean: false covers both a step that broke off and an outcome that leaves the
   * form unfinished.
   */
  sendData(invitation: Invitation, start?: ChainStart) {
    return this.chain.sendData(invitation, start);
  }

  /**
   * Unlike the other client calls this skips answerOf and hands on what the client returns, so
   * handling a failure is up to the caller.
   */
  sendNotificationEmail(data: NotificationEmailData, action?: 'send' | 'reject') {
    return this.links.sendNotificationEmail(data, action);
  }
}
