export { SearchInput, type SearchInputProps } from './search-input'
export { SIDEBAR_SEARCH_CLEAR_LABEL, SidebarSearch, type SidebarSearchProps } from './sidebar-search'
