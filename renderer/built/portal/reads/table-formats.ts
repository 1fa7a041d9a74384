import type { FormatSource } from './portal-table'

/** How the organization's own lists show a field. It loads apart, since only portals need it. */
export const loadTableFormats = async (): Promise<FormatSource> =>
  (await import('@quendal/records-ui/values/looks')).formatForField
