export { type PeoplePage, PeopleSearch } from './people-search/people-search';
export { PeopleSearchComponent } from './people-search/people-search-component';
export type * from './message-center.events';
export type * from './sending/message.records';
export type * from './store/inbox.records';
export { TagModal } from './tagging/tag-modal';
export type * from './tagging/tag-records';
export { TagService } from './tagging/tag-service';
