import type { ActionRequest, ActionRunner, ActionRunResult } from '../host/ports'

/** Runs the actions on one type of record by the page's own means. */
export interface EntityActionHandler {
  /** The type's token. */
  readonly entity: string
  readonly handles: readonly string[]
  run(request: ActionRequest, input: unknown): Promise<ActionRunResult>
}

/** The first handler that knows the action's name runs it. The server runs all others. */
export const catalogueRunner = (
  handlers: () => readonly EntityActionHandler[],
  server: ActionRunner,
): ActionRunner => ({
  run(request) {
    const handler = handlers().find(({ handles }) => handles.includes(request.name))
    return handler ? handler.run(request, request.input) : server.run(request)
  },
})
