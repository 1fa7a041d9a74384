// An applet as it is stored, read once into what its host works with.
import type { AppletJob, AppletPage, AppletRecord } from '@quendal/applets/contract'
import { pageTitleOf } from '@quendal/applets/kit/pages/page-title'
import { filledOr, recordOf, recordsOf, textOr, textsOf } from '@quendal/data/stored-values'
import { isFiniteNumber, isRecord } from '@quendal/kit/unknown-value'
import { readLayoutConfig } from './layout-config'
import { readAppletSources } from './sources'

/** The surface on which an applet's actions are declared. It is written when the applet is saved. */
export const surfaceNameOf = (appletId: string) => `applets/${appletId}`

/** The platform's own, whose actions every applet inherits. */
export const SHARED_SURFACE = surfaceNameOf('applet')

const readAppletPages = (value: unknown): AppletPage[] =>
  recordsOf(value).flatMap(({ path, title, file, space, parent }) => {
    const drawnBySpace = filledOr(space, undefined)
    if (typeof path !== 'string' || (typeof file !== 'string' && drawnBySpace === undefined)) return []
    return {
      path,
      title: filledOr(title, pageTitleOf(path)),
      file: textOr(file, ''),
      ...(typeof parent === 'string' && { parent }),
      ...(drawnBySpace !== undefined && { space: drawnBySpace }),
    }
  })

export const readAppletJobs = (value: unknown): AppletJob[] =>
  recordsOf(value).flatMap(({ alias, key }) =>
    typeof alias === 'string' && filledOr(key, '') ? { alias, key: String(key) } : [],
  )

const readFiles = (value: unknown): Record<string, string> =>
  Object.fromEntries(
    Object.entries(recordOf(value)).filter((file): file is [string, string] => typeof file[1] === 'string'),
  )

function readScope(value: unknown): AppletRecord['scope'] {
  const entries = textsOf(recordOf(value).entries)
  return entries.length > 0 ? { entries } : {}
}

type RecordAnswer =
  { readonly ok: true; readonly record: AppletRecord } | { readonly ok: false; readonly message: string }

const refused = (message: string) => ({ ok: false, message }) as const

export function appletRecordFromRow(row: unknown): RecordAnswer {
  if (!isRecord(row) || typeof row.id !== 'string') return refused('The Applet row has no id.')
  const { id, organization_id: organizationId } = row
  if (typeof organizationId !== 'string') return refused(`Applet ${id} has no organization.`)

  const files = readFiles(row.files)
  const entry = filledOr(row.entry, '')
  const runs = entry !== '' && Object.hasOwn(files, entry)
  const layout = runs ? undefined : readLayoutConfig(row.layout_config)
  if (layout && 'foreign' in layout) {
    return refused(`Applet ${id} uses a layout this version cannot show ("${layout.foreign}").`)
  }
  if (!runs && !layout) return refused(`Applet ${id} has no entry file to run.`)
  return {
    ok: true,
    record: {
      id,
      version: isFiniteNumber(row.version) ? row.version : 1,
      organizationId,
      slug: textOr(row.slug, id),
      published: row.status === 'published',
      files,
      entry,
      scope: readScope(row.scope),
      pages: readAppletPages(row.pages),
      mandates: readAppletJobs(row.mandates),
      sources: readAppletSources(row.sources),
      parentId: textOr(row.parent_applet_id, null),
      surfaceName: surfaceNameOf(id),
      layout: layout ?? null,
    },
  }
}
