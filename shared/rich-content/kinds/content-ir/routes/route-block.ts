/*
 * Decides which block type draws a structured block, from the envelope in its metadata and what
 * the registries know of its kind. routeBlock tries directives, then a component stored with the
 * kind, then the legacy block type, then an active component row, and at last the generic view.
 * While the answer is open it returns the same block object, which callers can compare by
 * identity. Otherwise retyped makes a copy, and the route in its metadata says who draws it and,
 * for the generic view, why.
 */
import { globalSlot } from '@quendal/kit/global-slot'
import { isDirectiveSlug } from '../directives/grammar'
import { type IrEnvelope, readIrEnvelope } from '../envelope'
import { isJsonFieldType } from '../field-types'
import {
  type IrRouteEnv,
  isRouteDecidable,
  type RoutableBlock,
  type RoutableComponent,
  type RoutableKind,
} from './environment'
import { type IrRoute, ROUTE_KEY, type RouteReason, readIrRoute } from './ir-route'

/**
 * Serves both as the key in a component row and as the type of the block that the generic view
 * draws.
 */
export const GENERIC_STRUCTURED_COMPONENT_KEY = 'generic_structured'
/** Draws a component whose code is stored with the kind. */
export const DB_KIND_COMPONENT_TYPE = 'db_kind_component'
const DIRECTIVE_BLOCK_TYPE = 'orvek'

/** The block as the one that draws it wants it; the block itself while that is open, or nothing has to change. */
export function routeBlock<Block extends RoutableBlock>(env: IrRouteEnv, block: Block): Block {
  const envelope = readIrEnvelope(block.metadata)
  if (!envelope) return block
  const { kind, kindState, status } = envelope.root
  // Without a kind, or while its schema is pending, there is nothing to decide by yet.
  if (typeof kind !== 'string' || kind === '' || kindState === 'pending_schema') return block
  if (isDirectiveSlug(kind)) {
    const route: IrRoute = { by: 'directive', key: DIRECTIVE_BLOCK_TYPE }
    return block.type === DIRECTIVE_BLOCK_TYPE ? block : retyped(block, DIRECTIVE_BLOCK_TYPE, route)
  }

  const { kinds, components, platform } = env
  const definition = kinds.getDefinition(kind)
  const row = components.resolve(kind, platform, 'output')
  const hasReadFailed = () => components.readFailedFor?.(kind, platform) ?? false
  if (!definition && !row) {
    // Nothing known is not yet a failure: the block changes only once both registries have settled
    // and one of them reports a failed read.
    const isLost = isRouteDecidable(env, kind) && (hasReadFailed() || kinds.schemaState?.(kind) === 'failed')
    return isLost ? generic(block, 'read-failed') : block
  }
  // A raw value of a kind with a real schema goes to the stored component or the generic view. An
  // artifact kind without a stored component goes on to the usual order below.
  if (kindState === 'raw' && !isFreeForm(definition)) {
    if (status === 'streaming') return block
    const stored = storedComponent(env, block, kind, row)
    if (stored) return withReason(stored, 'broken-instance')
    if (!definition?.artifact) return generic(block, 'broken-instance')
  }
  const stored = storedComponent(env, block, kind, row)
  if (stored) return stored
  if (definition?.legacyBlockType) return legacyBlock(block, definition, definition.legacyBlockType, envelope, row)
  if (row?.isActive) {
    if (row.componentKey === GENERIC_STRUCTURED_COMPONENT_KEY) return generic(block, 'generic-row')
    return row.componentKey === block.type ? block : retyped(block, row.componentKey, routeOf(row))
  }
  // A component may still arrive, so the block waits. An environment without hasSettledFor counts
  // as settled.
  const isOpen = !row && !(components.hasSettledFor?.(kind, platform) ?? true)
  if (!definition || isOpen) return block
  if (row) return generic(block, 'inactive')
  return generic(block, hasReadFailed() ? 'read-failed' : 'no-component')
}

const routeOf = ({ resolvedBy, componentKey }: RoutableComponent): IrRoute => ({ by: resolvedBy, key: componentKey })

function retyped<Block extends RoutableBlock>(
  { serverData: _, ...block }: Block,
  type: string,
  route: IrRoute | undefined,
  serverData?: unknown,
): Block {
  // The old serverData is dropped, as it belonged to the former type. Without a route the metadata
  // stays as it was.
  const metadata = route ? { ...block.metadata, [ROUTE_KEY]: route } : block.metadata
  return {
    ...block,
    type,
    ...(metadata && { metadata }),
    ...(serverData != null && { serverData }),
  } as unknown as Block
}

function generic<Block extends RoutableBlock>(block: Block, reason: RouteReason): Block {
  const key = GENERIC_STRUCTURED_COMPONENT_KEY
  // A block that is generic already keeps the reason it has.
  return block.type === key ? block : retyped(block, key, { by: 'generic', key, unverified: true, reason })
}

function withReason<Block extends RoutableBlock>(block: Block, reason: RouteReason): Block {
  const route = readIrRoute(block.metadata)
  if (!route || route.reason === reason) return block
  return { ...block, metadata: { ...block.metadata, [ROUTE_KEY]: { ...route, reason } } }
}

/** A kind that takes any JSON has no schema to fail. */
const isFreeForm = (definition: RoutableKind | null | undefined) => {
  const schema = definition?.schema
  // Both parts are needed: a root of a JSON type with named fields beside it still has something
  // to check.
  return schema?.root !== undefined && isJsonFieldType(schema.root) && Object.keys(schema.fields).length === 0
}

function legacyBlock<Block extends RoutableBlock>(
  block: Block,
  { toLegacyServerData }: RoutableKind,
  type: string,
  envelope: IrEnvelope,
  row: RoutableComponent | null | undefined,
): Block {
  const hasType = block.type === type
  // Data that the block already carries is kept and not made again from the envelope.
  if (hasType && block.serverData != null) return block
  const serverData = toLegacyServerData?.(envelope)
  // For the type 'task_list' without a converter, a 'task_list' block stays as it is, while a
  // 'text' block is retyped without serverData.
  return hasType && serverData == null ? block : retyped(block, type, row ? routeOf(row) : undefined, serverData)
}

/** The block for a component that is stored with the kind and in use; nothing when there is none. */
function storedComponent<Block extends RoutableBlock>(
  { reportError }: IrRouteEnv,
  block: Block,
  kind: string,
  row: RoutableComponent | null | undefined,
): Block | undefined {
  // The row must be active, and both resolvedBy and source must say 'db'; otherwise the later
  // choices apply.
  if (row?.resolvedBy !== 'db' || row.source !== 'db' || !row.isActive) return undefined
  if (row.hasComponentSource) {
    return block.type === DB_KIND_COMPONENT_TYPE ? block : retyped(block, DB_KIND_COMPONENT_TYPE, routeOf(row))
  }
  const message = `[content-ir] kind_component for "${kind}" declares source='db' + is_active but has NO component_source — data defect; falling through to bundled rendering.`
  const told = globalSlot('quendal.content-ir.sourceless-db-row-reports', () => new Set<string>())
  // The console gets this once per kind, however many blocks have it, while reportError is called
  // each time.
  if (!told.has(kind)) console.error(message)
  told.add(kind)
  reportError({ source: 'content-ir', message, raw: { kind } })
  return undefined
}
