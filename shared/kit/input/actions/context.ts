/**
 * Builds the context that providers and eligibility tests read, from a surface's declaration, the
 * item at hand and the caller's options. The item's type is looked up by name in the declaration
 * and adds its values and write targets to those of the surface. What the caller passes wins over
 * what is derived, and null counts as not passed; but a read-only context has no writable targets,
 * whatever was passed. Without options it describes a stranger at the global scope.
 */
interface DeclaredValue {
  readonly name: string
  readonly sensitivity?: { readonly exportable?: boolean; readonly classification?: string }
}

interface WriteTarget {
  readonly name: string
  readonly itemType?: string | null
}

interface ItemType {
  readonly name: string
  readonly values?: readonly DeclaredValue[]
  readonly writeTargets?: readonly WriteTarget[]
}

export interface SurfaceDeclaration {
  readonly surfaceName?: string
  readonly values?: readonly DeclaredValue[]
  readonly itemTypes?: readonly ItemType[]
  readonly writeTargets?: readonly WriteTarget[]
}

/** The thing on a surface that a menu is about. */
interface ActionItem {
  /** The name of one of the declaration's item types. */
  readonly itemType?: string
  readonly level?: string | null
  readonly readOnly?: boolean
  readonly [field: string]: unknown
}

/** What providers and eligibility tests read. */
export interface ActionContext {
  readonly surface: { readonly surfaceName?: string; readonly [field: string]: unknown } | null
  readonly declaration: SurfaceDeclaration | null
  /** The declaration's values, and those of the item's type as "<type>.<value>". */
  readonly valueKeys: ReadonlySet<string>
  readonly scopeChain: readonly string[]
  readonly excludedActionIds: ReadonlySet<string>
  readonly item: ActionItem | null
  readonly level: string | null
  readonly selection: unknown
  readonly payloadKinds: readonly string[]
  readonly writable: readonly WriteTarget[]
  readonly readOnly: boolean
  /** Whether any value in reach is more than ordinary, or may not be exported. */
  readonly restricted: boolean
  readonly organizationId: string | null
  readonly auth: { readonly authenticated: boolean; readonly admin: boolean; readonly creator: boolean }
  readonly host: unknown
}

/**
 * valueKeys and restricted can't be passed in: they follow from the declaration and the item, so
 * they can't disagree with them.
 */
export interface ActionContextOptions
  extends Partial<Omit<ActionContext, 'valueKeys' | 'excludedActionIds' | 'restricted' | 'auth'>> {
  readonly excludedActionIds?: Iterable<string>
  readonly auth?: Partial<ActionContext['auth']>
}

function scopeChainOf(surfaceName: string | undefined): string[] {
  if (!surfaceName) return ['global']
  const slash = surfaceName.indexOf('/')
  // From the widest scope to the narrowest: "crm/deals" gives "global", "crm", "crm/deals". A name
  // without an area, or with its slash at the start, fills both places.
  return ['global', slash > 0 ? surfaceName.slice(0, slash) : surfaceName, surfaceName]
}

/**
 * A value that says nothing of its sensitivity is exportable and ordinary.
 */
const isRestricted = ({ sensitivity }: DeclaredValue) =>
  !(sensitivity?.exportable ?? true) || (sensitivity?.classification ?? 'ordinary') !== 'ordinary'

export function createActionContext(options: ActionContextOptions = {}): ActionContext {
  const { surface = null, declaration = null, item = null, auth } = options
  const type = declaration?.itemTypes?.find(({ name }) => name === item?.itemType)
  // Both valueKeys and restricted come from this list, so a value of another item type neither
  // shows up nor restricts.
  const values = [
    ...(declaration?.values ?? []),
    ...(type?.values?.map((value) => ({ ...value, name: `${type.name}.${value.name}` })) ?? []),
  ]
  // A target that names no item type holds for every item, and also where there is none.
  const surfaceTargets = declaration?.writeTargets?.filter(({ itemType }) => !itemType || itemType === item?.itemType)
  // A false from the caller counts as an answer and overrules an item that is read-only.
  const readOnly = options.readOnly ?? item?.readOnly ?? false
  return {
    surface,
    declaration,
    valueKeys: new Set(values.map(({ name }) => name)),
    scopeChain: options.scopeChain ?? scopeChainOf(surface?.surfaceName ?? declaration?.surfaceName),
    excludedActionIds: new Set(options.excludedActionIds),
    item,
    level: options.level ?? item?.level ?? null,
    selection: options.selection ?? null,
    payloadKinds: options.payloadKinds ?? [],
    writable: readOnly ? [] : (options.writable ?? [...(type?.writeTargets ?? []), ...(surfaceTargets ?? [])]),
    readOnly,
    restricted: values.some(isRestricted),
    organizationId: options.organizationId ?? null,
    auth: { authenticated: auth?.authenticated ?? false, admin: auth?.admin ?? false, creator: auth?.creator ?? false },
    host: options.host,
  }
}
