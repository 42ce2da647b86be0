/*
 * Checks through a stubbed doGet that getVisits repairs a single visit: a null display name, a
 * numeric country code and an empty attachment.
 */
import { TestBed } from '@angular/core/testing';
import { firstValueFrom, of } from 'rxjs';
import { HttpService } from '../core/http/http-service';
import { VisitScheduleService } from './visit-schedule-service';

it('makes a visit sound that an old server has written', async () => {
  const patient = { userid: 61, displayname: null };
  const data = { visitKey: 'a', countryCode: 44, attachment: '', patientArray: [patient] };
  const doGet = () => of({ data });
  TestBed.configureTestingModule({ providers: [{ provide: HttpService, useValue: { doGet } }] });
  const answer = await firstValueFrom(TestBed.inject(VisitScheduleService).getVisits({}, 'a'));
  const patientArray = [{ userid: 61, displayname: '' }];
  // toEqual compares the whole record, so an attachment left as '' would fail here.
  expect(answer.data).toEqual({ visitKey: 'a', countryCode: '44', patientArray });
});
