/*
 * Maps the summary of a person's portals to three lists of links, all on the platform's web site
 * and none on the company's own. A missing summary gives empty lists, so the caller can spread the
 * result without a check.
 */
import { shortened } from '@quendal/kit/whole-characters'
import { portalFormPath, portalRecordPath, sharedFilePath } from '../../portal/portal-paths'
import type { PortalHomeSummary } from '../../portal/reads/portal-home'
import { dateTimeInZone } from './dates'

/**
 * The mark of a cut counts too: 201 letters become 199 and an ellipsis.
 */
const MOST_CHARACTERS = 200

/** What a client finds in their portals, as links to the platform's web site. */
export function portalHomeLinks(
  summary: PortalHomeSummary | null | undefined,
  main: string,
  zone: string | null,
  now = new Date(),
) {
  return {
    forms: (summary?.forms ?? []).map(({ title, slug, formId }) => ({
      title,
      href: main + portalFormPath(slug, formId),
    })),
    uploads: (summary?.uploads ?? []).map(({ name, table, fileId, slug, recordId }) => ({
      name,
      on: table,
      href: main + sharedFilePath(fileId),
      rowHref: main + portalRecordPath(slug, recordId),
    })),
    messages: (summary?.messages ?? []).map(({ id, body, mine, table, at, slug, recordId }) => ({
      id,
      body: shortened(body, MOST_CHARACTERS),
      by: mine ? ('you' as const) : ('company' as const),
      on: table,
      date: dateTimeInZone(at, zone, now),
      href: main + portalRecordPath(slug, recordId),
    })),
  }
}
