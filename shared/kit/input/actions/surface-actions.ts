// The actions that applets declare on their surfaces: from stored rows to the flat list of a surface in use.
import { withoutUndefined } from '../../values/without-undefined'

/** What all three forms have under one name. */
interface SurfaceActionCore {
  readonly name: string
  readonly category?: string | null
  readonly label?: string | null
  readonly description?: string | null
  readonly input?: unknown
  readonly output?: unknown
  readonly runs?: unknown
  readonly target?: unknown
  readonly policy?: unknown
}

interface SurfaceActionRow extends SurfaceActionCore {
  readonly id?: string
  readonly triggered_by?: readonly string[] | null
  readonly updates_value?: string | null
  readonly item_type?: string | null
  readonly sort_order?: number | null
  readonly surface_name?: string
  readonly surface_id?: string | null
  readonly declared_by?: string | null
  readonly code_ref?: string | null
  readonly organization_id?: string | null
}

interface DeclaredFields extends SurfaceActionCore {
  readonly triggeredBy?: readonly string[] | null
  readonly updatesValue?: string
  readonly itemType?: string
}

interface SurfaceAction extends DeclaredFields {
  readonly sortOrder?: number | null
  readonly origin?: {
    readonly source: string
    readonly surfaceName?: string
    readonly surfaceId?: string | null
    readonly id?: string
    readonly declaredBy?: string | null
    readonly codeRef?: string
    readonly organizationId?: string
  }
}

export interface FlatSurfaceAction extends DeclaredFields {
  readonly category: string
  /** The surface that declared it. */
  readonly declaredOn: string
  readonly source?: string
}

const present = <const Fields extends Record<string, unknown>>(fields: Fields) => withoutUndefined(fields) as Fields

export function surfaceActionFromRow(row: SurfaceActionRow): SurfaceAction {
  return present({
    name: row.name,
    category: row.category,
    label: row.label,
    description: row.description,
    input: row.input ?? undefined,
    output: row.output ?? undefined,
    runs: row.runs,
    target: row.target ?? undefined,
    triggeredBy: row.triggered_by && [...row.triggered_by],
    policy: row.policy,
    updatesValue: row.updates_value ?? undefined,
    itemType: row.item_type || undefined,
    sortOrder: row.sort_order,
    origin: present({
      source: 'surface-action',
      surfaceName: row.surface_name,
      surfaceId: row.surface_id,
      id: row.id,
      declaredBy: row.declared_by,
      codeRef: row.code_ref ?? undefined,
      organizationId: row.organization_id ?? undefined,
    }),
  })
}

function flattened(action: SurfaceAction, declaredOn: string): FlatSurfaceAction {
  const {
    name,
    category,
    label,
    description,
    runs,
    policy,
    triggeredBy,
    input,
    output,
    target,
    updatesValue,
    itemType,
  } = action
  return present({
    ...{ name, label, description, runs, policy, triggeredBy, input, output, target, updatesValue, itemType },
    category: category ?? 'applet',
    declaredOn,
    source: action.origin?.source,
  })
}

const firstRepeated = (names: readonly string[]) => names.find((name, index) => names.indexOf(name) < index)

/** The chain runs from the root to the surface in use. A later surface's action takes its namesake's place. */
export function flattenSurfaceChain(
  chain: readonly { readonly surfaceName: string; readonly actions: readonly SurfaceAction[] }[],
  { maxDepth = 5 }: { readonly maxDepth?: number } = {},
): FlatSurfaceAction[] {
  const names = chain.map(({ surfaceName }) => surfaceName)
  const path = names.join(' → ')
  const cycle = firstRepeated(names)
  if (cycle !== undefined)
    throw new Error(`[actions] inheritance CYCLE detected at "${cycle}". Fix the surface chain: ${path}`)
  if (chain.length > maxDepth + 1)
    throw new Error(`[actions] inheritance chain for "${names.at(-1)}" exceeds depth ${maxDepth}: ${path}`)

  const byName = new Map<string, FlatSurfaceAction>()
  for (const { surfaceName, actions } of chain) {
    const twice = firstRepeated(actions.map(({ name }) => name))
    if (twice !== undefined) {
      throw new Error(
        `[actions] surface "${surfaceName}" declares Action "${twice}" twice. Names are unique; nothing was overwritten.`,
      )
    }
    for (const action of actions) byName.set(action.name, flattened(action, surfaceName))
  }
  return [...byName.values()]
}
