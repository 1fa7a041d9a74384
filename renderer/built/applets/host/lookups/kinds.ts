import { type AppletResult, appletRefusal, type StoredKindComponent } from '@quendal/applets/contract'
import { call, listAll } from '@quendal/data'
import type { Db } from '@quendal/data/connection/db'
import { filledOr, recordOf, type Stored, textOr } from '@quendal/data/stored-values'
import { applet_kind } from '@quendal/data/tables/app.generated'
import { kind_component, kind_definition } from '@quendal/data/tables/content_ir.generated'
import { isFiniteNumber, isRecord } from '@quendal/kit/unknown-value'

/** The component behind a stored row. Nothing for one that is compiled into the page. */
export function readKindComponentRow(kind: string, row: unknown): StoredKindComponent | undefined {
  const stored = recordOf(row)
  const source = stored.component_source
  if (typeof source !== 'string') return undefined
  const entry = `${filledOr(stored.component_key, kind)}.tsx`
  const text = (name: string) => textOr(stored[name], null)
  return {
    files: { [entry]: source },
    entry,
    row: {
      id: text('id'),
      componentKey: text('component_key'),
      source: textOr(stored.source, 'db'),
      config: recordOf(stored.config),
      propsTransform: text('props_transform'),
      pinnedKindVersion: isFiniteNumber(stored.pinned_kind_version) ? stored.pinned_kind_version : null,
      isActive: stored.is_active !== false,
      updatedAt: text('updated_at'),
      createdBy: text('created_by'),
    },
  }
}

/** The kind as the applet's own organization has it. Nothing when that has none of the name. */
async function kindOfApplet(db: Db, appletId: string, kind: string, platform: string) {
  const answer = await call(db, applet_kind, { p_applet_id: appletId, p_kind: kind, p_platform: platform })
  const { definition, component } = recordOf(answer)
  return isRecord(definition) ? { definition, component } : undefined
}

async function readDefinition(db: Db, kind: string): Promise<AppletResult<Stored & { readonly id: string }>> {
  const [row] = await listAll(db, kind_definition, (rows) => rows.eq('kind', kind), {
    columns: ['id', 'kind', 'label', 'data', 'sample_data', 'emitted_json_schema', 'variants', 'version'],
    limit: 1,
  })
  return row ? { ok: true, data: row } : appletRefusal('kind_not_found', `No kind named "${kind}".`)
}

export async function kindDefinition(db: Db, appletId: string, kind: string): Promise<AppletResult<Stored>> {
  const known = await kindOfApplet(db, appletId, kind, 'web')
  return known ? { ok: true, data: known.definition } : readDefinition(db, kind)
}

export async function kindComponent(
  db: Db,
  appletId: string,
  kind: string,
  platform: string,
): Promise<AppletResult<StoredKindComponent | undefined>> {
  const known = await kindOfApplet(db, appletId, kind, platform)
  if (known) return { ok: true, data: readKindComponentRow(kind, known.component) }
  const definition = await readDefinition(db, kind)
  if (!definition.ok) return definition
  const [row] = await listAll(
    db,
    kind_component,
    (rows) =>
      rows
        .eq('kind_definition_id', definition.data.id)
        .eq('platform', platform)
        .eq('role', 'output')
        .eq('is_active', true),
    {
      columns: [
        'id',
        'component_key',
        'component_source',
        'source',
        'config',
        'props_transform',
        'pinned_kind_version',
        'is_active',
        'updated_at',
        'created_by',
        'is_default',
        'sort_order',
      ],
      orderBy: [
        { column: 'is_default', ascending: false },
        { column: 'sort_order', ascending: true },
      ],
      limit: 1,
    },
  )
  return { ok: true, data: readKindComponentRow(kind, row) }
}
