export { AppEntries, type AppEntriesHost } from './app-entries'
export { type EntryHost, entryHost } from './entry-host'
export { entryName, type NamedApp } from './entry-name'
export type { DrawSvg } from './picture-to-png'
