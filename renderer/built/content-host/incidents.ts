// Blocks that can't be shown are told to those who run the platform: which kind, why and where. What stands in them is the
// person's own, and so may be what an error says of it, so neither leaves the page.
import { call, dbOverHost } from '@quendal/data'
import { recordSystemError } from '@quendal/data/calls'
import type { HostCapabilities } from '@quendal/rich-content/host'
import type { ContentPage } from './page'

type Incidents = Pick<HostCapabilities, 'fileBlockIncident' | 'reportKindComponentIncident'>

/** An answer may call a kind anything. */
const IS_NAME = /^[\w.:-]{1,80}$/
const nameOf = (name: string | null) => (name && IS_NAME.test(name) ? name : 'unnamed')

interface Incident {
  /** A kind, or else a type of block. */
  readonly what: string
  readonly reason: string
  readonly place: Readonly<Record<string, unknown>>
}

export function incidentsOf({ client, organizationId }: Pick<ContentPage, 'client' | 'organizationId'>): Incidents {
  const filed = new Set<string>()

  function file({ what, reason, place }: Incident): void {
    const text = `${what} could not be shown: ${reason}`
    // One view may fail at every draw.
    if (filed.has(text)) return
    filed.add(text)
    const p_error = {
      kind: 'content_not_shown',
      organization_id: organizationId(),
      source_app: 'company-app',
      source_feature: 'rich-content',
      error_type: reason,
      error_text: text,
      context: place,
    }
    call(dbOverHost(client), recordSystemError, { p_error }).catch((failure) =>
      console.warn('[applets] a block that could not be shown was not reported', failure),
    )
  }

  return {
    fileBlockIncident({ kind, blockType, reason, host, build, conversationId, messageId, blockIndex }) {
      const place = { host, build, conversationId, messageId, blockIndex }
      file({ what: nameOf(kind || blockType), reason, place })
    },
    reportKindComponentIncident({ kind, errorType, platform, role, componentKey, componentUpdatedAt }) {
      const place = { platform, role, componentKey, componentUpdatedAt }
      file({ what: nameOf(kind), reason: nameOf(errorType), place })
    },
  }
}
