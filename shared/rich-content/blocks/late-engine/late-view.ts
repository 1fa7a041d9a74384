import { isChunkLoadError, reportChunkLoadError } from '@quendal/kit/chunk-loading'
import { type ComponentType, useEffect, useSyncExternalStore } from 'react'
import { LateEngine } from './late-engine'

const nothingYet = () => undefined

/**
 * A view that comes after its text: the hook answers nothing until the view's code is there, and the caller shows the text
 * as written. When the code can't be loaded the text stays, which a lazy component would hide.
 */
export function lateView<Props>(
  source: string,
  loader: () => Promise<{ default: ComponentType<Props> }>,
): () => ComponentType<Props> | undefined {
  const engine = new LateEngine(loader)
  const subscribe = (listener: () => void) => engine.onChange(listener)
  const loaded = () => engine.pass
  const load = () =>
    engine.load().catch((error: unknown) => {
      if (isChunkLoadError(error)) reportChunkLoadError(error, { source, standIn: true, retry: () => engine.load() })
      else console.error(`[rich-content] ${source} could not start, and its texts show as written.`, error)
    })

  return function useLateView() {
    const View = useSyncExternalStore(subscribe, loaded, nothingYet)
    useEffect(() => {
      if (!View) void load()
    }, [View])
    return View
  }
}
