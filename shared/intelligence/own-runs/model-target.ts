export const OPERATIONS_BY_LINK_ROUTE = 'GET /runtime/operations/by-link/{kind}/{id}'

export type ModelTargetCheck =
  { readonly allowed: true } | { readonly allowed: false; readonly code: string; readonly userMessage: string }

/** A chat whose content must stay on the computer goes to no model elsewhere. */
export function checkModelTarget(reach: unknown, locality: unknown): ModelTargetCheck {
  if (reach !== 'nothing-leaves' || locality === 'local') return { allowed: true }
  return {
    allowed: false,
    code: 'confidential_thread_cloud_target_refused',
    userMessage: "This chat stays on your computer, so it can't go to a cloud model.",
  }
}
