export { type PeoplePage, PeopleSearch } from './people-search/people-search';
export { PeopleSearchComponent } from './people-search/people-search-component';
export type * from './message-center.events';
export type * from './sending/message.records';
export type * from './store/inbox.records';
