/** What a turn's client can do when its page runs tools for the agent. */
export const CLIENT_TOOLS_CAPABILITY = 'widget-handle'

/** Tools of this name run in the person's local app, never in a page. */
export const isLocalToolName = (name: string): boolean => name.startsWith('local_')

/** The answer to a call of a tool that this app has no code for. The agent reads it, so it says what to do instead. */
export function unsupportedClientToolRefusal(toolName: string) {
  const reason = 'unsupported_client_tool'
  const message =
    `'${toolName}' runs in the person's app, and this app cannot run it. Nothing ran and nothing was changed. ` +
    'Tell the person plainly, or take a route that does not need this tool.'
  return { output: { ok: false, reason, message }, error: { type: reason, message } }
}
