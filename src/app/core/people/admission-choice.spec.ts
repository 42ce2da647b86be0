/*
 * Runs selectAdmission with an overlay whose modal hands back prepared data, and watches the two
 * places where a choice can go: the callback or newChatAction. The last test leaves the page while
 * the chooser is still being opened, and expects the callback to hear false.
 */
import { Component } from '@angular/core';
import { TestBed } from '@angular/core/testing';
import { Router, provideRouter } from '@angular/router';
import { NewChat } from '../inbox/new-chat';
import { OverlayKit } from '../ui/overlay-kit';
import { AdmissionChoice } from './admission-choice';
import { ADMISSION_CHOOSER } from './admission-chooser';

@Component({ template: '' })
class Chooser {}

const admission = { admissionId: 7, admissionName: 'Home infusion' };
const patient = { userId: 61, userType: 'patient' };
const associated = { userId: 61, userType: 'single_associated_patient' };

// After the request come what the modal closes with, whether there is a callback, the calls it
// should get, and the chats that should start. An associated patient's chat carries the user id
// 61, a patient's own carries undefined.
it.each([
  ['hands on what was chosen', patient, admission, true, [[admission]], []],
  ['says when nothing was chosen', patient, '', true, [[false]], []],
  ['starts the chat of a patient', patient, admission, false, [], [[undefined, 7]]],
  ['starts a chat for a patient', associated, admission, false, [], [[61, 7]]],
  ['starts nothing without a choice', patient, undefined, false, [], []],
])('%s', async (_, request, data, hasCallback, told, started) => {
  const newChatAction = vi.fn();
  const callback = vi.fn();
  const modal = { present: vi.fn(), onDidDismiss: () => Promise.resolve({ data }) };
  TestBed.configureTestingModule({
    providers: [
      { provide: OverlayKit, useValue: { modal: () => Promise.resolve(modal) } },
      { provide: ADMISSION_CHOOSER, useValue: async () => Chooser },
      { provide: NewChat, useValue: { newChatAction } },
    ],
  });
  await TestBed.inject(AdmissionChoice).selectAdmission(
    request,
    hasCallback ? callback : undefined,
  );
  expect(callback.mock.calls).toEqual(told);
  expect(newChatAction.mock.calls).toEqual(started);
});

it('opens no chooser over the next page, though its code comes late', async () => {
  const [present, callback] = [vi.fn(), vi.fn()];
  // Stays pending until the element gets ionModalDidDismiss. The modal is declared further down,
  // which works because the function runs later.
  const onDidDismiss = () =>
    new Promise((close) => modal.addEventListener('ionModalDidDismiss', () => close({})));
  const modal = Object.assign(document.createElement('div'), { present, onDidDismiss });
  TestBed.configureTestingModule({
    providers: [
      provideRouter([{ path: '**', children: [] }]),
      { provide: OverlayKit, useValue: { modal: () => Promise.resolve(modal) } },
      { provide: ADMISSION_CHOOSER, useValue: async () => Chooser },
    ],
  });
  // Not awaited: it ends when the chooser has closed, and the navigation has to start before that.
  void TestBed.inject(AdmissionChoice).selectAdmission(patient, callback);
  await TestBed.inject(Router).navigateByUrl('/inbox');
  await vi.waitFor(() => expect(callback).toHaveBeenCalledWith(false));
  expect(present).not.toHaveBeenCalled();
});
