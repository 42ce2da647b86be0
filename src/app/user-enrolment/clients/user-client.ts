/*
 * Shapes the requests that look up, save, register and remove users, and hands back their replies
 * unjudged: callers have to read the status fields themselves. Most go through `HttpService` to a
 * known endpoint, while the enrolment site gets a full address built from the tenant's settings.
 * The requests differ mainly in encoding, since some endpoints want a form content type, so a
 * payload can't be moved from one method to another unchanged.
 */
import { HttpContext } from '@angular/common/http';
import { Service, inject } from '@angular/core';
import { Observable } from 'rxjs';
import { AppIdentity } from '../../core/config/app-identity';
import { ApiEndpoints } from '../../core/constants/api-endpoints';
import { AppConstants } from '../../core/constants/app-constants';
import { ConfigKeys } from '../../core/constants/config-keys';
import { ServerPaths } from '../../core/constants/server-paths';
import { HttpService } from '../../core/http/http-service';
import { MAY_BE_REPEATED } from '../../core/interceptors/repeat-interceptor';
import { SharedService } from '../../core/state/shared-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import type {
  CodedStatus,
  DuplicateUser,
  SignUpReply,
  StaffExistsReply,
  TenantRole,
  UserCheckRequest,
  UserExistsReply,
  VirtualPatientRequest,
  VirtualUserReply,
  VirtualUserRequest,
} from '../enrolment.records';

/** Finds, creates and deletes users. */
@Service()
export class UserClient {
  private readonly http = inject(HttpService);
  private readonly shared = inject(SharedService);
  private readonly tenant = inject(TenantSettings);

  /**
   * Runs without the loader, so a caller that wants to show progress has to do it itself.
   */
  getTenantRolesByPrivilege(privilegeKey: string): Observable<TenantRole[]> {
    return this.http.doGet({
      endpoint: ApiEndpoints.getTenantRolesByPrivilege,
      extraParams: { privilegeKey },
      loader: false,
    });
  }

  /**
   * Takes the same request type as `checkPatientForCaregiver`, but passes the object on as it is.
   */
  checkUserExists(payload: UserCheckRequest): Observable<UserExistsReply> {
    return this.http.doPost({ endpoint: ApiEndpoints.checkUserExist, payload });
  }

  checkPatientForCaregiver(request: UserCheckRequest): Observable<UserExistsReply> {
    return this.http.doPost({
      endpoint: ApiEndpoints.checkPatientForCaregiverDocument,
      // The server reads JSON text under the content type of a form.
      payload: JSON.stringify(request),
      contentType: 'form',
    });
  }

  /**
   * The query spells the names in lower case, unlike the `person` it is given. The tenant is read
   * at the time of the call, and is undefined while there is no user data.
   */
  checkStaffExist(
    person: Record<'email' | 'firstName' | 'lastName' | 'mobile', string>,
  ): Observable<StaffExistsReply> {
    return this.http.doGet({
      endpoint: ApiEndpoints.checkStaffExist,
      extraParams: {
        tenantId: this.shared.userData()?.tenantId,
        email: person.email,
        firstname: person.firstName,
        lastname: person.lastName,
        mobile: person.mobile,
        bundleIdentifier: AppIdentity.bundleIdentifier,
      },
    });
  }

  /**
   * The context travels with this one request, so a caller can choose what is told if no answer
   * comes, as `notYetInvited` does.
   */
  createVirtualUser(
    payload: VirtualUserRequest,
    context?: HttpContext,
  ): Observable<VirtualUserReply> {
    return this.http.doPost({ endpoint: ApiEndpoints.saveVirtualUser, payload, context });
  }

  /**
   * Shares its endpoint with `createVirtualUser`; only the shape of the payload differs.
   */
  saveVirtualPatient(payload: VirtualPatientRequest): Observable<VirtualUserReply> {
    return this.http.doPost({ endpoint: ApiEndpoints.saveVirtualUser, payload });
  }

  /**
   * `passwordStatus` is true for a real user and false for a virtual one. The context marks this
   * request as one that may be sent again, which no other request here allows.
   */
  deleteUser(user: DuplicateUser): Observable<{ status?: number | string }> {
    return this.http.doPost({
      endpoint: ApiEndpoints.deleteUser,
      payload: {
        userId: user.userid,
        username: user.username,
        tenantKey: user.tenantKey,
        passwordStatus: user.user === AppConstants.realUser,
      },
      context: new HttpContext().set(MAY_BE_REPEATED, true),
    });
  }

  /**
   * Hands over an object and leaves the encoding to `HttpService`, where
   * `checkPatientForCaregiver` makes the text itself.
   */
  signUp(payload: object): Observable<SignUpReply> {
    return this.http.doPost({
      endpoint: ApiEndpoints.signupApi,
      payload,
      contentType: 'form',
      parseToString: true,
    });
  }

  /** The enrolment site is somebody else's server: it gets no session token. */
  createReferralCodes(payload: object): Observable<{ status?: CodedStatus }> {
    // Drops one slash at the end, because the next line adds its own: a setting with or without it
    // gives the same address.
    const site = this.tenant.getConfigValue(ConfigKeys.wpEnrollUrl)?.replace(/\/$/, '');
    return this.http.doPostByUrl({ apiUrl: `${site}/${ServerPaths.signUp}`, payload });
  }
}
