import { sharedContext } from '@quendal/kit/shared-context'
import type { JsonDocument } from './document'

/** What somebody around a viewer has read already, so that the viewer needn't read the same text again. */
export const KnownDocumentContext = sharedContext<JsonDocument | undefined>(
  '@quendal/rich-content/known-json-document',
  undefined,
)
