import type { DueRow } from './error-delivery'

export type ErrorRow = ReturnType<typeof errorRow>

/** One row of the platform's error system. */
export function errorRow(due: DueRow, userId: string) {
  return {
    kind: `company-app:main:${due.kind}`,
    source_app: 'company-app',
    source_feature: due.kind,
    route: due.source || null,
    error_type: due.code,
    error_text: due.message,
    traceback: due.stack,
    occurred_at: new Date(due.lastSeenMs).toISOString(),
    user_id: userId,
    context: { ...due.context, signature: due.signature, profile: due.profile, ...occurrenceFacts(due) },
  }
}

function occurrenceFacts(due: DueRow) {
  return {
    app_version: due.appVersion,
    os: process.platform,
    arch: process.arch,
    occurrences: due.unsent,
    total_occurrences: due.count,
    first_seen: new Date(due.firstSeenMs).toISOString(),
    last_seen: new Date(due.lastSeenMs).toISOString(),
  }
}
