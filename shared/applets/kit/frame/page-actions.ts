import { useLatestRef } from '@quendal/design-system/layers/latest-ref'
import { useEffect } from 'react'
import { type AppletResult, appletRefusal, type PageActionRequest, toAppletError } from '../../contract'
import { type ActionHandler, type AppletFrameContext, useFrame } from './context'

const unhandled = (action: string) => appletRefusal('action_unhandled', `This page has no handler for "${action}".`)

async function outcomeOf(frame: AppletFrameContext, request: PageActionRequest): Promise<AppletResult> {
  const { action, input, runId, by = 'applet' } = request
  const handler = frame.actions.get(action)
  if (!handler) return unhandled(action)
  const viewer = await frame.channel.viewer().catch(() => null)
  try {
    return { ok: true, data: await handler(input, { runId, by, viewerId: viewer?.userId ?? null }) }
  } catch (thrown) {
    return { ok: false, error: toAppletError(thrown) }
  }
}

/** Carries out what somebody asks of the page. Whoever asked waits, so it is answered in any case. */
export async function runPageAction(frame: AppletFrameContext, request: PageActionRequest): Promise<void> {
  const { channel } = frame
  try {
    await channel.surface.completeAction(request.runId, await outcomeOf(frame, request))
  } catch (thrown) {
    channel.reportError({ ...toAppletError(thrown), where: `action(${request.action})` })
  }
}

/** Lets this part of the page carry out actions, by their names. */
export function useActionHandlers(handlers: Readonly<Record<string, ActionHandler>>): void {
  const { actions } = useFrame()
  const latest = useLatestRef(handlers)
  const names = JSON.stringify(Object.keys(handlers).sort())
  useEffect(() => {
    const registered = (JSON.parse(names) as string[]).map((name) => {
      const run: ActionHandler = (input, context) => {
        const handler = Object.hasOwn(latest.current, name) ? latest.current[name] : undefined
        if (!handler) throw unhandled(name).error
        return handler(input, context)
      }
      actions.set(name, run)
      return [name, run] as const
    })
    return () => {
      // Another part may have taken the name over.
      for (const [name, run] of registered) if (actions.get(name) === run) actions.delete(name)
    }
  }, [actions, latest, names])
}
