import { filledOr, numberOr, recordOf, recordsOf, type Stored, textOr, textsOf } from '@quendal/data/stored-values'
import { isRecord } from '@quendal/kit/unknown-value'
import { type PortalItem, readPortalItems } from '../items/portal-item'
import type { Stage } from '../record-words/record-line'

/** The field that says how far a row has come. */
export interface TableStage {
  readonly field: string
  readonly stages: readonly Stage[]
}

/** What a portal shows of a table. */
export interface PortalTable {
  readonly table_id: string
  readonly name: string
  /** The field of a row that names its client. Without one, every row that they may read is theirs. */
  readonly names_via: string | null
  readonly visible_fields: readonly string[]
  readonly editable_fields: readonly string[]
  readonly comments: boolean
  readonly stage: TableStage | null
}

interface PortalForm {
  readonly form_id: string
  readonly label: string | null
  readonly title: string
  readonly order: number
}

/** What a client sees of their own record. */
type ClientRow = Pick<PortalTable, 'table_id' | 'visible_fields' | 'editable_fields'>

/** A portal in which the person is a client. */
export interface PortalMembership {
  readonly organization_id: string
  readonly portal_id: string
  readonly slug: string
  readonly title: string
  /** The organization's name. */
  readonly organization: string
  /** Their name as the organization knows them. */
  readonly client: string
  readonly client_record_id: string | null
  readonly client_row: ClientRow | null
  readonly tables: readonly PortalTable[]
  readonly forms: readonly PortalForm[]
  readonly items: readonly PortalItem[]
  readonly documents: boolean
  readonly pay: boolean
  readonly appointments: boolean
  readonly style: Stored | null
  readonly access: Stored | null
}

export interface PortalMe {
  readonly signed_in: boolean
  readonly user_id: string | null
  /** They are a client alone, and no member of any organization. */
  readonly external: boolean
  readonly portals: readonly PortalMembership[]
}

function readStage(value: unknown): TableStage | null {
  const { field, stages } = recordOf(value)
  if (typeof field !== 'string' || !field) return null
  return {
    field,
    stages: recordsOf(stages).flatMap(({ key, label }) =>
      typeof key === 'string' ? [{ key, label: filledOr(label, key) }] : [],
    ),
  }
}

function readClientRow(value: unknown): ClientRow | null {
  const { table_id, visible_fields, editable_fields } = recordOf(value)
  if (typeof table_id !== 'string' || !table_id) return null
  return { table_id, visible_fields: textsOf(visible_fields), editable_fields: textsOf(editable_fields) }
}

function readTable(table: Stored): PortalTable[] {
  const row = readClientRow(table)
  return row
    ? [
        {
          ...row,
          name: textOr(table.name, '').trim(),
          names_via: filledOr(table.names_via, null),
          comments: table.comments === true,
          stage: readStage(table.stage),
        },
      ]
    : []
}

const readForm = ({ form_id, label, title, order }: Stored): PortalForm[] =>
  typeof form_id === 'string' && form_id
    ? [{ form_id, label: textOr(label, '').trim() || null, title: textOr(title, '').trim(), order: numberOr(order, 0) }]
    : []

function readMembership(portal: Stored): PortalMembership[] {
  const { organization_id, portal_id, slug } = portal
  if (typeof organization_id !== 'string' || typeof portal_id !== 'string' || typeof slug !== 'string') return []
  return [
    {
      organization_id,
      portal_id,
      slug,
      title: textOr(portal.title, '').trim(),
      organization: textOr(portal.organization, '').trim(),
      client: textOr(portal.client, '').trim(),
      client_record_id: filledOr(portal.client_record_id, null),
      client_row: readClientRow(portal.client_row),
      tables: recordsOf(portal.tables).flatMap(readTable),
      forms: recordsOf(portal.forms).flatMap(readForm),
      items: readPortalItems(portal.items),
      documents: portal.documents === true,
      pay: portal.pay === true,
      appointments: portal.appointments === true,
      style: isRecord(portal.style) ? portal.style : null,
      access: isRecord(portal.access) ? portal.access : null,
    },
  ]
}

export function parsePortalMe(answer: unknown): PortalMe {
  const { signed_in, user_id, external, portals } = recordOf(answer)
  return {
    signed_in: signed_in === true,
    user_id: filledOr(user_id, null),
    external: external === true,
    portals: recordsOf(portals).flatMap(readMembership),
  }
}

/** Their portals of the organization, each once: all but the excluded one, or the asked one alone where it is theirs. */
export function pickPortals(
  portals: readonly PortalMembership[],
  organizationId: string,
  excludedId: string | null = null,
  onlyId: string | null = null,
): PortalMembership[] {
  const seen = new Set([excludedId])
  const kept = portals.filter(({ organization_id, portal_id }) => {
    if (organization_id !== organizationId || seen.has(portal_id)) return false
    seen.add(portal_id)
    return true
  })
  const asked = kept.filter(({ portal_id }) => portal_id === onlyId)
  return asked.length > 0 ? asked : kept
}
