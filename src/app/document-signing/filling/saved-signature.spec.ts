/*
 * Checks that a failed save to the profile neither spoils the signature just drawn nor shows a
 * message through CommonService. The pad, the question and the server are stubbed, while
 * SavedSignature itself runs unchanged.
 */
import { TestBed } from '@angular/core/testing';
import { throwError } from 'rxjs';
import { PeopleGraphqlService } from '../../core/graphql/people-graphql-service';
import { TenantSettings } from '../../core/state/tenant-settings';
import { CommonService } from '../../core/ui/common-service';
import { Questions } from '../../core/ui/questions';
import { SignatureModal } from '../../shared-ui/signature/signature-modal';
import { PageOrientation } from '../page/page-orientation';
import { SavedSignature } from './saved-signature';

it('leaves a lost answer to the one message that says it may have worked', async () => {
  const showMessage = vi.fn();
  // The error arises on subscription, as a failed request's would, and not when updateUser is
  // called.
  const updateUser = vi.fn(() => throwError(() => 'Error Code: 0,  Message: lost'));
  TestBed.configureTestingModule({
    providers: [
      SavedSignature,
      { provide: CommonService, useValue: { showMessage } },
      { provide: PageOrientation, useValue: { lockDeviceOrientation: vi.fn() } },
      { provide: PeopleGraphqlService, useValue: { updateUser } },
      { provide: Questions, useValue: { ask: () => Promise.resolve(true) } },
      { provide: SignatureModal, useValue: { presentSignatureModal: () => 'data:image/png,1' } },
      { provide: TenantSettings, useValue: { isEnableConfig: () => true } },
    ],
  });
  const signature = TestBed.inject(SavedSignature);
  // This flag, the tenant setting and the confirmation below must all be on, or the drawn
  // signature would not be offered for saving.
  signature.enableSaveSignWorkFlow(true);
  signature.confirmSaveSignToProfile = true;
  expect(await signature.obtain()).toMatchObject({ isDrawn: true });
  // The save is started without being awaited by obtain, so one timer turn lets its failure be
  // handled before the checks.
  await new Promise((done) => setTimeout(done));
  expect(updateUser).toHaveBeenCalledOnce();
  expect(showMessage).not.toHaveBeenCalled();
});
