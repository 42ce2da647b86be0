/*
 * Sends the requests for visits, availabilities and view settings, and the searches and look-ups
 * behind the visit's form. The public methods choose the endpoint and often an HttpContext, which
 * settles how a failure is told or whether a request may be repeated, and pass both to private
 * helpers around HttpService. Answers with visits or users are repaired before the caller sees
 * them. Changes that return a saved visit go through asNews, which announces them through
 * SharedService.
 */
import { HttpContext } from '@angular/common/http';
import { Service, inject } from '@angular/core';
import { Observable, map, tap } from 'rxjs';
import { ApiEndpoints } from '../core/constants/api-endpoints';
import { AppConstants } from '../core/constants/app-constants';
import { StartConstants } from '../core/constants/start-constants';
import { ApiBaseType } from '../core/constants/enumerations';
import { isPresent } from '../core/helpers/blank';
import type { Id } from '../core/helpers/ids';
import { fillPath, pathSegment } from '../core/helpers/path-segment';
import { awaited, comesOnScroll, toShow } from '../core/http/awaited';
import { QueryParams } from '../core/http/http-request-options';
import { HttpService } from '../core/http/http-service';
import { readRows, withTexts } from '../core/http/read-rows';
import {
  CALLER_SHOWS_FAILURE,
  toldIfUnanswered,
  untold,
} from '../core/interceptors/app-http-interceptor';
import { MAY_BE_REPEATED } from '../core/interceptors/repeat-interceptor';
import { SharedService } from '../core/state/shared-service';
import { stripZones } from './rules/visit-time';
import type {
  AsyncSelectPage,
  PagedSearch,
  SavedVisit,
  Therapy,
  TherapyType,
  VisitAnswer,
  VisitChair,
  VisitListItem,
  VisitLocation,
  VisitRecord,
  VisitTypeRow,
  VisitUserRow,
} from './visit.records';

/**
 * Goes with the requests to the visit server. search, lookUp and oldToNewSeries leave it out and
 * so take whatever base HttpService uses without it.
 */
const useBaseAs = ApiBaseType.VISIT_SCHEDULE;

/** The visit server knows a visit again that was just planned, and changes one by its key. */
const repeatable = new HttpContext().set(MAY_BE_REPEATED, true);
/** The visit's form tells by itself what has become of its request. */
const repeatableUntold = new HttpContext()
  .set(MAY_BE_REPEATED, true)
  .set(CALLER_SHOWS_FAILURE, true);

/**
 * For the two requests that make a new availability record: a creation and the change of a single
 * occurrence.
 */
const availabilityMayBeSaved = toldIfUnanswered('ERROR_MESSAGES.AVAILABILITY_MAY_BE_SAVED');

const below = (endpoint: string, id: Id) => `${endpoint}/${pathSegment(id)}`;

/**
 * Drops rows with a falsy status and leaves the rest of the page as the server sent it. Of 20 rows
 * with 3 out of use 17 remain, so the number of rows doesn't tell whether the page was full.
 */
function onlyInUse<Item extends { status?: unknown }>(page: AsyncSelectPage<Item>) {
  return { ...page, content: page.content?.filter(({ status }) => status) };
}

function withNames(rows: VisitUserRow[] | undefined): VisitUserRow[] {
  return readRows(rows, (row) => withTexts(row, 'displayname'));
}

/**
 * Works on the record in place and returns nothing. A country code of 44 becomes "44", and a
 * missing one is left alone. An attachment of [] or "" is removed, so readers have to check only
 * whether the field is there.
 */
function makeSound(record: object): void {
  stripZones(record);
  const visit = record as Partial<VisitRecord>;
  if (visit.patientArray) visit.patientArray = withNames(visit.patientArray);
  if (visit.countryCode) visit.countryCode = String(visit.countryCode);
  // Some servers write "" for an empty list.
  if (!visit.attachment?.length) delete visit.attachment;
}

/** The client of the visit server and of the core service's look-ups for visits. */
@Service()
export class VisitScheduleService {
  private readonly http = inject(HttpService);
  private readonly shared = inject(SharedService);

  manageVisit(visit: object): Observable<SavedVisit> {
    return this.asNews(this.post(ApiEndpoints.manageVisit, visit, repeatableUntold));
  }

  manageVisitData(visitKey: string, body: object): Observable<SavedVisit> {
    return this.asNews(this.put(below(ApiEndpoints.visits, visitKey), body, repeatableUntold));
  }

  getVisits(
    query: QueryParams,
    visitKey?: undefined,
    context?: HttpContext,
  ): Observable<VisitAnswer<VisitListItem[]>>;
  /** One visit, which may be hidden from the user. Whoever asks for it says so in a place of its own. */
  getVisits(query: QueryParams, visitKey: string): Observable<VisitAnswer<VisitRecord>>;
  getVisits(
    query: QueryParams,
    visitKey?: string,
    context?: HttpContext,
  ): Observable<VisitAnswer<object>> {
    // The key decides between one visit and the list. With a key, query and context are not used;
    // an empty key asks for the list.
    const request = visitKey
      ? this.http.doGet<VisitAnswer<object>>({
          endpoint: below(ApiEndpoints.visits, visitKey),
          context: untold,
          useBaseAs,
        })
      : this.get<object>(ApiEndpoints.visits, query, context);
    return request.pipe(
      map((answer) => {
        const data = answer?.data;
        // The answer's own fields come last, so a success that it brings replaces the false. A
        // null answer becomes { success: false }, while an empty list counts as data and goes on.
        if (!data) return { success: false, ...(answer as object) };
        // One record becomes [record] and a list stays a list, so both kinds of answer take the
        // same way. makeSound changes the records themselves, which is why the answer can be
        // returned as it is.
        [data].flat().forEach(makeSound);
        return answer;
      }),
    );
  }

  /** Without a zone: the server reads the times on the clocks on which the visit's form began. */
  checkVisitAvailability(body: object): Observable<VisitAnswer<{ visit_key?: string | string[] }>> {
    return this.post(`${ApiEndpoints.visits}/${ApiEndpoints.checkAvailability}`, body, awaited);
  }

  fileAttach(form: FormData): Observable<VisitAnswer> {
    return this.http.visitSchedulefileUpload(form, ApiEndpoints.attachment, untold);
  }

  getChatForVisitPaitent(visitKey: string): Observable<VisitAnswer<{ chatroomId?: Id }>> {
    return this.get(fillPath(ApiEndpoints.visitChat, { visitKey }));
  }

  setDefaultView(
    view: string,
    visitPreferenceSettings?: string,
    timezonePreferenceSettings?: string,
  ): Observable<VisitAnswer> {
    // A setting that isn't given leaves no trace in the query. With "a b" for the first and
    // nothing for the second it is visitPreferenceSettings=a%20b, and with neither the ? is left
    // out too.
    const query = Object.entries({ visitPreferenceSettings, timezonePreferenceSettings })
      .flatMap(([name, value]) => (isPresent(value) ? `${name}=${encodeURIComponent(value)}` : []))
      .join('&');
    return this.put(
      below(ApiEndpoints.userSettings, view) + (query && `?${query}`),
      {},
      repeatable,
    );
  }

  getUserList(query: QueryParams): Observable<VisitAnswer<{ response?: VisitUserRow[] }>> {
    // An offset of 0, or none, is the first load and gets no context of its own; later ones count
    // as loaded by scrolling.
    const context = query['offset'] ? comesOnScroll : undefined;
    return this.get<{ response?: VisitUserRow[] }>(ApiEndpoints.userList, query, context).pipe(
      tap(({ data }) => {
        if (data) data.response = withNames(data.response);
      }),
    );
  }

  getLocationTypes(): Observable<VisitAnswer<VisitTypeRow[]>> {
    return this.get(ApiEndpoints.visitTypes);
  }

  getAvailabilityData<Data>(
    query: QueryParams,
    context?: HttpContext,
  ): Observable<VisitAnswer<Data>>;
  /** One of them, which may be gone. Whoever asks for it says so. */
  getAvailabilityData<Data>(id: Id, byId: true): Observable<VisitAnswer<Data>>;
  getAvailabilityData(wanted: QueryParams | Id, how?: HttpContext | true): Observable<VisitAnswer> {
    // how tells what wanted is: true makes it an id, anything else a query with how as its
    // context. The overloads hold callers to these pairs, and the casts rely on that.
    if (how !== true) return this.get(ApiEndpoints.availability, wanted as QueryParams, how);
    const endpoint = below(ApiEndpoints.availability, wanted as Id);
    return this.http.doGet({ endpoint, context: untold, useBaseAs });
  }

  createAvailability(body: object): Observable<VisitAnswer> {
    return this.post(ApiEndpoints.availability, body, availabilityMayBeSaved);
  }

  manageAvailabilityData(id: Id, body: { editType: number }): Observable<VisitAnswer> {
    // An occurrence that is changed gets a record of its own, and a repeat would not find it.
    const isSingle = body.editType === AppConstants.editType.single;
    // Every other editType gets the repeatable context, so a new one that also makes a record of
    // its own has to be told apart here.
    const context = isSingle ? availabilityMayBeSaved : repeatable;
    return this.put(below(ApiEndpoints.availability, id), body, context);
  }

  /** The occurrence in the body, or all from that on. The caller finds out what has become of it. */
  deleteAvailability(id: Id, body: { editType: number }): Observable<VisitAnswer> {
    // Deleting is a PUT with an action in its body, not a DELETE. The body is spread last, so an
    // action in it would win.
    const request = { action: AppConstants.delete, ...body };
    return this.put(below(ApiEndpoints.availability, id), request, untold);
  }

  startStopVisit(visitKey: string, body: object): Observable<SavedVisit> {
    const endpoint = below(ApiEndpoints.visitUpdateActualTime, visitKey);
    return this.asNews(this.put(endpoint, body, repeatableUntold));
  }

  oldToNewSeries(payload: {
    newSeriesId: Id;
    oldSeriesEndDate: string;
    oldSeriesId: number;
  }): Observable<unknown> {
    const endpoint = ApiEndpoints.oldToNewSeriesEndpoint;
    // Both series are saved by then, and the user is told of that.
    return this.http.doPut({ endpoint, payload, context: untold });
  }

  // The searches are arrow functions, because the paged select is handed them as its loader.

  readonly searchVisitLocations = (search: PagedSearch) =>
    this.search<VisitLocation>(ApiEndpoints.visitLocationLookup, search);

  readonly searchVisitChairs = (search: PagedSearch) =>
    this.search<VisitChair>(ApiEndpoints.visitChairLookup, search);

  /**
   * Rows out of use are taken out after the server has made the page; the searches for locations
   * and chairs pass their pages on unfiltered.
   */
  readonly searchTherapyTypes = (search: PagedSearch): Observable<AsyncSelectPage<TherapyType>> =>
    this.search<TherapyType>(ApiEndpoints.therapyTypesEndpoint, search).pipe(map(onlyInUse));

  readonly searchTherapies = (search: PagedSearch): Observable<AsyncSelectPage<Therapy>> =>
    this.search<Therapy>(ApiEndpoints.therapiesEndpoint, search).pipe(map(onlyInUse));

  getVisitTypeLocation(id: Id): Observable<VisitLocation> {
    return this.lookUp(ApiEndpoints.getVisitLocation, id);
  }

  getVisitChair(id: Id): Observable<VisitChair> {
    return this.lookUp(ApiEndpoints.getVisitChair, id);
  }

  getTherapyTypeById(id: Id): Observable<TherapyType> {
    return this.lookUp(ApiEndpoints.visitTherapyTypeByIdEndpoint, id);
  }

  getTherapyById(id: Id): Observable<Therapy> {
    return this.lookUp(ApiEndpoints.visitTherapyByIdEndpoint, id);
  }

  /**
   * The same look-up under a second name, as getDosageAppointment is for getTherapyById, so a
   * change to one reaches the other.
   */
  getTherapyType(id: Id): Observable<TherapyType> {
    return this.getTherapyTypeById(id);
  }

  getDosageAppointment(id: Id): Observable<Therapy> {
    return this.getTherapyById(id);
  }

  /** Where no input would be lost, Back doesn't wait: the calendar loads before the visit has changed. */
  private asNews(change: Observable<SavedVisit>): Observable<SavedVisit> {
    const { scheduleCenter } = StartConstants.deepLinkingStates;
    // tap runs for an answer and not for an error, so a request that fails announces nothing. It
    // runs before the caller's own handler, and again for each subscription.
    return change.pipe(tap(() => this.shared.notifiedOf.next(scheduleCenter)));
  }

  private get<Data>(
    endpoint: string,
    extraParams?: QueryParams,
    context?: HttpContext,
  ): Observable<VisitAnswer<Data>> {
    return this.http.doGet({ endpoint, extraParams, context, useBaseAs });
  }

  private post<Data>(
    endpoint: string,
    payload: object,
    context?: HttpContext,
  ): Observable<VisitAnswer<Data>> {
    return this.http.doPost<VisitAnswer<Data>>({ endpoint, payload, useBaseAs, context });
  }

  /**
   * Unlike in get and post the context is required, so a new change can't be added without
   * choosing one.
   */
  private put<Data>(endpoint: string, payload: object, context: HttpContext) {
    return this.http.doPut<VisitAnswer<Data>>({ endpoint, payload, useBaseAs, context });
  }

  private search<Item>(path: string, payload: PagedSearch): Observable<AsyncSelectPage<Item>> {
    // Both ids are offered to the path and still go out in the body, since the payload is sent
    // whole.
    const { visitLocationId = '', therapyTypeId = '' } = payload;
    const endpoint = fillPath(path, { visitLocationId, therapyTypeId });
    // Pages count from 0: page 0 takes toShow, page 1 and later take comesOnScroll.
    const context = payload.currentPage > 0 ? comesOnScroll : toShow;
    return this.http.doPost<AsyncSelectPage<Item>>({ endpoint, payload, context });
  }

  /**
   * The path has to call its place id, as that is the name fillPath gets. No context is passed, so
   * a failure is told in the usual way of HttpService.
   */
  private lookUp<Item>(path: string, id: Id): Observable<Item> {
    return this.http.doGet({ endpoint: fillPath(path, { id }) });
  }
}
