export { DocumentTab, type DocumentTabProps } from './document-tab'
export { DocumentTabs, type DocumentTabsProps } from './document-tabs'
