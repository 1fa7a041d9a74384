/*
 * Turns a request that names a saved shortcut into a plain start. The source resolves the id
 * against a scope, and a missing source or a refusal ends in RunRefused. Otherwise the target's
 * fields replace the caller's, while in variables, context and model overrides the caller's keys
 * win.
 */
import { isRecord } from '@quendal/kit/unknown-value'
import { RunRefused, SHORTCUT_SOURCE_MISSING } from '../refusals'
import type { ServerRecord } from '../turn'
import { START_MARKS, type StartRequest } from './request'

interface ResolvedShortcut {
  readonly refused?: string
  /** What the shortcut starts, as fields of a start. */
  readonly target?: ServerRecord
  readonly variables?: ServerRecord
  readonly context?: ServerRecord
  readonly modelOverrides?: ServerRecord
  readonly userInput?: string
  /**
   * Null is handed on as a value of its own; undefined leaves the field out.
   */
  readonly surfaceName?: string | null
}

export interface ShortcutSource {
  resolve(shortcutId: string, scope: ServerRecord): ResolvedShortcut | Promise<ResolvedShortcut>
}

function overlaid(under: ServerRecord | undefined, over: unknown): ServerRecord | undefined {
  // The caller's keys come last: { a: 1, b: 1 } under { b: 2 } gives { a: 1, b: 2 }.
  const joined = { ...under, ...(isRecord(over) && over) }
  return Object.keys(joined).length > 0 ? joined : undefined
}

/** The plain start that a saved shortcut stands for. */
export async function resolveShortcutStart(
  shortcuts: ShortcutSource | undefined,
  request: StartRequest,
  scope: ServerRecord,
): Promise<StartRequest> {
  const { shortcutId = '', surfaceValues: _, ...plain } = request
  if (!shortcuts) throw new RunRefused('shortcut_source_missing', SHORTCUT_SOURCE_MISSING)
  const resolved = await shortcuts.resolve(shortcutId, scope)
  if (resolved.refused) throw new RunRefused('shortcut_not_runnable', resolved.refused)
  const { target, surfaceName } = resolved
  // An empty text counts as none, so the shortcut's own input is used instead.
  const text = request.input?.text || resolved.userInput
  return {
    ...plain,
    ...target,
    variables: overlaid(resolved.variables, request.variables),
    context: overlaid(resolved.context, request.context),
    modelOverrides: overlaid(resolved.modelOverrides, request.modelOverrides),
    ...((text || request.input?.parts) && { input: { ...request.input, text } }),
    ...(request.surfaceName === undefined && surfaceName !== undefined && { surfaceName }),
    [START_MARKS]: { ...request[START_MARKS], shortcutId },
  } as StartRequest
}
