export { AppEntries, type AppEntriesHost } from './app-entries'
export { AppNames } from './app-names'
export { type EntryHost, entryHost } from './entry-host'
