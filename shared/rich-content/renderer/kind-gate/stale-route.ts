/*
 * Compares the view that a block was routed to with what the component registry answers for its
 * kind now, and reports a difference. The hook runs the comparison after a draw, whenever it gets
 * another block object, and changes nothing on screen. Signatures in a global slot keep the same
 * mismatch from being reported twice, however many blocks show it.
 */
import { readIrEnvelope } from '@quendal/content-ir/envelope'
import { readIrRoute } from '@quendal/content-ir/routes/ir-route'
import { PAGE_OWNED_BLOCK_TYPES } from '@quendal/content-ir/routes/kind-route'
import { DB_KIND_COMPONENT_TYPE } from '@quendal/content-ir/routes/route-block'
import { globalSlot } from '@quendal/kit/global-slot'
import type { Block } from '@quendal/rich-content/block'
import { reportKindComponentIncident } from '@quendal/rich-content/diagnostics'
import { componentRegistry } from '@quendal/rich-content/kinds/registries'
import { useEffect } from 'react'

const reported = () => globalSlot('quendal.rich-content.stale-routes', () => new Set<string>())

/** Tells of a block whose kind has another view by now than the one that draws it. Nobody would see that. */
function reportStaleRoute({ type, metadata }: Block): void {
  const root = readIrEnvelope(metadata)?.root
  const route = readIrRoute(metadata)
  if (!root?.kind || route?.by === 'generic' || route?.by === 'directive') return
  const { kind, kindState } = root
  const answer = componentRegistry.resolve(kind, 'web', 'output')
  if (!answer) return
  const { resolvedBy, componentKey, hasComponentSource, isActive, updatedAt } = answer
  if (route) {
    // With equal keys, another resolver matters only if the answer comes from the database or
    // brings a source; otherwise the view counts as the same.
    if (route.key === componentKey && (route.by === resolvedBy || (resolvedBy !== 'db' && !hasComponentSource))) return
  } else {
    const isExempt = type === DB_KIND_COMPONENT_TYPE || PAGE_OWNED_BLOCK_TYPES.includes(type)
    if (isExempt || kindState === 'raw' || kindState === 'pending_schema') return
    // Without a route marker there is no key to compare, so only an active database component with
    // a source counts as a newer view.
    if (resolvedBy !== 'db' || !isActive || !hasComponentSource) return
  }

  const [by, key] = route ? [route.by, route.key] : ['no route marker', type]
  const signature = `${kind}|${by}:${key}|${resolvedBy}:${componentKey}`
  if (reported().has(signature)) return
  // Remembered before the report goes out, so one that throws isn't tried again for this
  // signature.
  reported().add(signature)
  const body = hasComponentSource ? ', body present' : ', no body'
  reportKindComponentIncident({
    kind,
    errorType: 'stale_route_render',
    platform: 'web',
    role: 'output',
    componentKey,
    componentUpdatedAt: updatedAt,
    message: `The reader is being shown "${key}" (resolved by ${by}) for kind "${kind}", but this browser's resolver already answers "${componentKey}" (resolved by ${resolvedBy}${body}). The rendered block is a STALE route decision: the component row arrived after the block mounted and the route was not recomputed. Nothing on screen says so — the wrong component looks like the right one. Rendered at ${type}.`,
  })
}

export function useStaleRouteReport(block: Block): void {
  useEffect(() => {
    try {
      reportStaleRoute(block)
    } catch {
      // A report that fails is no reason to take the block away.
    }
  }, [block])
}
