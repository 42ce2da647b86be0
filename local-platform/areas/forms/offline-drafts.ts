import { ApiEndpoints } from '../../../src/app/core/constants/api-endpoints';
import { OfflineFormStatus } from '../../../src/app/core/constants/enumerations';
import type { Route } from '../../server/route';

export const offlineDraftRoutes: Route[] = [
  {
    // What became of forms that phones uploaded as drafts; ids that nobody knows are left out.
    method: 'GET',
    endpoint: ApiEndpoints.getOfflineDraftStatus,
    answer: ({ query, user }, { world }) => ({
      data: (query['draftIds'] ?? '').split(',').flatMap((draftId) => {
        const form = world.forms.find(({ id }) => String(id) === draftId);
        if (form?.senderId !== user.id) return [];
        const { DRAFT, SUBMITTED } = OfflineFormStatus;
        return [{ draftId, status: form.state === 'draft' ? DRAFT : SUBMITTED }];
      }),
    }),
  },
];
