import { Location } from '@angular/common';
import { Injectable, inject, signal } from '@angular/core';
import { AppConstants } from '../../../core/constants/app-constants';
import { storageKeys } from '../../../core/constants/storage-keys';
import { DeviceLocation } from '../../../core/state/device-location';
import { formatWallTime } from '../../../core/helpers/date-patterns';
import { SharedService } from '../../../core/state/shared-service';
import { getLocalItem } from '../../../core/storage/web-storage';
import { readingTimeMs } from '../../../core/ui/message-rules';
import { TextService } from '../../../core/ui/text-service';
import { VisitScheduleService, nowIn } from '../../../schedule-center';
import { startQuestion } from '../rules/start-question';
import type { StoredVisit } from '../rules/visit-form';
import { wireSpan } from '../rules/visit-info';
import { ActionRunner } from './action-runner';
import { lostAnswer, replyTo } from '../../answer-or-nothing';
import { getAddressFromLatLong } from './geocoder';
import { SectionScroller } from './section-scroller';
import { VisitLoader } from './visit-loader';
import { VisitRefresh } from './visit-refresh';
import { VisitStore } from './visit-store';

interface Place {
  latLong: string;
  address: string;
}

const { single, series } = AppConstants.editType;

/** On the clocks of the visit, like all its times. The device's stand in for an unknown zone. */
function stampOfNow({ form }: StoredVisit): string {
  const wall = nowIn(form.timeZone) || nowIn(undefined);
  return `${formatWallTime(wall, AppConstants.dateFormat.yyyMMDDT)}Z`;
}

/** Records when and where a visit really begins and ends. */
@Injectable()
export class VisitClock {
  private readonly address = inject(Location);
  private readonly loader = inject(VisitLoader);
  private readonly location = inject(DeviceLocation);
  private readonly refresh = inject(VisitRefresh);
  private readonly runner = inject(ActionRunner);
  private readonly scroller = inject(SectionScroller);
  private readonly service = inject(VisitScheduleService);
  private readonly shared = inject(SharedService);
  private readonly store = inject(VisitStore);
  private readonly texts = inject(TextService);

  private readonly told = signal('');
  /** For the page to show while somebody reads it. Nothing has failed, so it is no message. */
  readonly note = this.told.asReadonly();

  startVisit(): Promise<void> {
    return this.runner.run(async () => {
      const stored = await this.meantToStart();
      if (!stored) return;
      const actualTimeIn = stampOfNow(stored);
      const { recurrence } = stored.form;
      await this.send(stored, ({ latLong, address }) => ({
        editType: recurrence ? single : series,
        actualTimeIn,
        timeInLatLong: latLong,
        timeInAddress: address,
        ...(recurrence && wireSpan(stored.form)),
      }));
    });
  }

  stopVisit(): Promise<void> {
    return this.runner.run(async () => {
      const stored = await this.latest();
      if (!stored) return;
      const actualTimeOut = stampOfNow(stored);
      const { actualDate, actualTimeIn } = stored.form;
      if (actualTimeOut.slice(0, 16) <= `${actualDate}T${actualTimeIn}`) {
        return this.runner.tell('VALIDATION_MESSAGES.ACTUAL_END_TIME_GREATER');
      }
      const isStopped = await this.send(stored, ({ latLong, address }) => ({
        editType: series,
        actualTimeOut,
        timeOutLatLong: latLong,
        timeOutAddress: address,
      }));
      if (isStopped) this.scroller.expandAndScroll('schedule-status-accordion');
    });
  }

  /** Others may move the visit while the question is open: then it comes again with the new time. */
  private async meantToStart(answered?: string): Promise<StoredVisit | undefined> {
    const stored = await this.latest();
    const question = stored && startQuestion(stored, this.shared.userData()?.userId, Date.now());
    const message = question && this.texts.translate(question.text, question.values);
    if (!message || message === answered) return stored;
    const isMeant = await this.runner.ask({ message, deed: 'BUTTONS.START_VISIT' });
    return isMeant ? this.meantToStart(message) : undefined;
  }

  /** Nobody can take a recorded time back, so it is recorded for the visit as it is now. */
  private async latest(): Promise<StoredVisit | undefined> {
    const news = await this.refresh.catchUp();
    const stored = this.store.stored();
    if (!news || !stored) return undefined;
    if (!news.length && this.store.rights().canEditOperationalFields) return stored;
    if (news.length) this.runner.tell(...news);
    else this.runner.showPermissionDeniedMessage();
    return undefined;
  }

  private async send({ record }: StoredVisit, bodyOf: (place: Place) => object): Promise<boolean> {
    const { stay } = this.runner;
    const place: Place = { latLong: '', address: '' };
    // Who doesn't wait for the whole place still means to record the time.
    const hasPosition = await this.runner.withOverlay(this.readPlace(place));
    const body = bodyOf(place);
    // A start can't be taken back. Who leaves after a stop has still gone at that time.
    if (stay.aborted && 'actualTimeIn' in body) {
      this.runner.tell('ERROR_MESSAGES.VISIT_UPDATE_STATUS_FAILED');
      return false;
    }
    const reply = await replyTo(this.service.startStopVisit(record.visitKey, body));
    if (!reply?.success) {
      const text =
        reply === lostAnswer
          ? 'ERROR_MESSAGES.MAY_HAVE_WORKED'
          : 'ERROR_MESSAGES.VISIT_UPDATE_STATUS_FAILED';
      this.runner.tell(reply?.data?.error?.message || text);
      return false;
    }
    if (stay.aborted) return false;
    // A started occurrence has become a visit of its own, which a reload of the page must find.
    const visitKey = reply.data?.visitKey || record.visitKey;
    const path = this.address.path().replace(record.visitKey, visitKey);
    this.address.replaceState(path, '', this.address.getState());
    await this.loader.getVisitDetails(visitKey);
    if (hasPosition === false) this.warnOnceOfLocation();
    return true;
  }

  /**
   * Fills in what it finds as soon as it does. False if the device doesn't tell where it is. The shared
   * position may be another one by the time the address has come.
   */
  private async readPlace(place: Place): Promise<boolean> {
    try {
      await this.location.getLatLong();
    } catch {
      return false;
    }
    const [latitude, longitude] = [this.shared.vcLatitude(), this.shared.vcLongitude()];
    place.latLong = `${latitude},${longitude}`;
    place.address = await getAddressFromLatLong(latitude, longitude);
    return true;
  }

  private warnOnceOfLocation(): void {
    if (getLocalItem(storageKeys.deviceLocationMessage)) return;
    localStorage.setItem(storageKeys.deviceLocationMessage, AppConstants.trueAsString);
    const warning = this.texts.translate('MESSAGES.DISABLED_LOCATION_WARNING');
    this.told.set(warning);
    setTimeout(() => this.told.set(''), readingTimeMs(warning));
  }
}
