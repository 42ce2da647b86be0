import { inject } from '@angular/core';
import { CommonService } from '../core/ui/common-service';
import { bookingPaths } from './booking-paths';
import { BookingSession } from './booking-session';

/**
 * For a step that needs the visitor's token: once that is gone, leads back to where the details still
 * are, and answers with true.
 */
export function injectLeaveIfEnded(): () => boolean {
  const common = inject(CommonService);
  const session = inject(BookingSession);
  return () => {
    if (session.isVerified) return false;
    common.redirectToPage(bookingPaths.start);
    return true;
  };
}
