import { addressPart } from '../site-model/texts'

// Where a client portal and its pages lie on the platform's web site.

export const portalPath = (slug: string): string => `/portal/c/${addressPart(slug)}`

export const portalRecordPath = (slug: string, recordId: string): string =>
  `${portalPath(slug)}/r/${addressPart(recordId)}`

export const portalFormPath = (slug: string, formId: string): string => `${portalPath(slug)}/f/${addressPart(formId)}`

export const sharedFilePath = (fileId: string): string => `/files/f/${addressPart(fileId)}`
