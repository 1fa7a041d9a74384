/*
 * Sorts the parts of a start that describe its origin into the form the engine sends. What belongs
 * to the first turn alone is gathered under `startOnly`, which the router takes off again for a
 * turn of a conversation.
 */
import { withoutUndefined } from '@quendal/kit/without-undefined'
import type { StartOptions } from '../engine/send-request'
import type { ServerRecord } from '../turn'
import type { StartRequest } from './request'

/** The fields of a request that say where a run belongs. */
export function scopeWireOf({
  contextAnchor,
  scope,
  compute,
}: Pick<StartRequest, 'contextAnchor' | 'scope' | 'compute'>) {
  // Empty ids and an empty list become undefined and are left out. A sandbox puts nothing here;
  // only a desktop names its instance.
  const { projectId, taskId, scopeIds = [] } = scope ?? {}
  return withoutUndefined({
    context_anchor: contextAnchor && {
      resource_type: contextAnchor.resourceType,
      resource_id: contextAnchor.resourceId,
    },
    project_id: projectId || undefined,
    task_id: taskId || undefined,
    scope_ids: scopeIds.length > 0 ? [...scopeIds] : undefined,
    target_instance_id: compute?.kind === 'desktop' ? compute.instanceId : undefined,
  })
}

/**
 * An empty record counts as none. `variables` below don't go through this, so an empty record of
 * them is still sent.
 */
const filled = (record: ServerRecord | undefined) =>
  record && Object.keys(record).length > 0 ? { ...record } : undefined

/** Who started a run and where, and what only its first turn carries. */
export function provenanceOf(request: StartRequest): StartOptions {
  // `save` is carried only together with a mandate, and missing `args` become an empty record.
  const { initiation, sourceFeature, hostValueNames, save, mandate } = request
  return {
    initiation,
    ...(sourceFeature && { sourceFeature }),
    ...(hostValueNames && { hostValueNames: [...hostValueNames] }),
    scope: scopeWireOf(request),
    startOnly: withoutUndefined({
      variables: request.variables && { ...request.variables },
      variable_resource_context: filled(request.variableResourceContext),
      is_version: request.agentVersionId ? true : undefined,
      system_instruction: request.systemInstruction,
      applet_id: request.appletId,
      save: mandate && save ? { subject: save.subject, args: save.args ?? {} } : undefined,
    }),
  }
}
