export { type PeoplePage, PeopleSearch } from './people-search/people-search';
export { PeopleSearchComponent } from './people-search/people-search-component';
