import { loadWithRecovery } from '@quendal/kit/chunk-loading'
import { useEffect, useState } from 'react'
import { answerOf, type Drawing, drawMap, type MapEngine } from './draw'
import { type LayoutCheck, needsLayoutCheck, summarizeValidation } from './layout-state'
import type { VisualMapRecord } from './read-visual-map'

const STREAM_SETTLE_MS = 150

/** Missing while it loads. */
export function useMapEngine(): MapEngine | 'failed' | undefined {
  const [engine, setEngine] = useState<MapEngine | 'failed'>()
  useEffect(() => {
    let isHere = true
    loadWithRecovery(() => import('../map-engine')).then(
      (loaded) => isHere && setEngine(loaded),
      () => isHere && setEngine('failed'),
    )
    return () => {
      isHere = false
    }
  }, [])
  return engine
}

/** The text, once it has stopped changing. */
function useSettled(text: string, isStreaming: boolean): string {
  const [settled, setSettled] = useState(text)
  useEffect(() => {
    if (!isStreaming) return setSettled(text)
    const timer = setTimeout(() => setSettled(text), STREAM_SETTLE_MS)
    return () => clearTimeout(timer)
  }, [text, isStreaming])
  return isStreaming ? settled : text
}

interface MapRequest {
  readonly engine: MapEngine | 'failed' | undefined
  readonly map: VisualMapRecord | undefined
  readonly isStreaming: boolean
  readonly width: number
  readonly theme: 'light' | 'dark'
  readonly isUnified: boolean
}

/** Tells one map from another. */
const sourceKeyOf = (map: VisualMapRecord | undefined): string =>
  map ? `${map.type}\n${JSON.stringify(map.spec)}` : ''

/**
 * The map as it was drawn last. While its text arrives, the drawing before stays; another map never shows the one before
 * it as if that were its own.
 */
export function useDrawnMap({ engine, map, isStreaming, width, theme, isUnified }: MapRequest) {
  const key = sourceKeyOf(map)
  const settledKey = useSettled(key, isStreaming)
  const [drawn, setDrawn] = useState<{ readonly key: string; readonly drawing: Drawing }>()
  const [good, setGood] = useState<{ readonly key: string; readonly svg: string }>()
  const isReady = engine !== undefined && engine !== 'failed' && map !== undefined && settledKey === key && width > 0

  // biome-ignore lint/correctness/useExhaustiveDependencies: The key says when the map is another one.
  useEffect(() => {
    if (!isReady) return
    let isNewest = true
    drawMap(engine, map, { width, theme, isUnified }).then((drawing) => {
      if (!isNewest) return
      setDrawn({ key, drawing })
      if (drawing.ok) setGood({ key, svg: drawing.svg })
    })
    return () => {
      isNewest = false
    }
  }, [isReady, engine, key, width, theme, isUnified])

  const drawing = drawn?.key === key ? drawn.drawing : undefined
  if (drawing?.ok) return { drawing, svg: drawing.svg }
  const isFormerShown = isStreaming || (good?.key === key && !drawing)
  return { drawing, svg: isFormerShown ? good?.svg : undefined }
}

/** The page's own check of a map that nobody has checked. Nothing for any other. */
export function useLayoutCheck({ engine, map, isStreaming, width }: Omit<MapRequest, 'theme' | 'isUnified'>) {
  const key = sourceKeyOf(map)
  const [kept, setKept] = useState<{ readonly key: string; readonly check: LayoutCheck }>()
  const isNeeded = map !== undefined && needsLayoutCheck(map, isStreaming)
  // biome-ignore lint/correctness/useExhaustiveDependencies: The key says when the map is another one.
  useEffect(() => {
    if (!isNeeded || engine === undefined || engine === 'failed' || width <= 0) return
    let isNewest = true
    // The drawing itself goes first.
    const timer = setTimeout(async () => {
      const check = await answerOf(() => engine.validate(map.type, map.spec, { targetWidth: width })).then(
        summarizeValidation,
        (): LayoutCheck => ({ state: 'failed' }),
      )
      if (isNewest) setKept({ key, check })
    })
    return () => {
      isNewest = false
      clearTimeout(timer)
    }
  }, [isNeeded, engine, key, width])
  if (!isNeeded) return undefined
  if (kept?.key === key) return kept.check
  return { state: engine === 'failed' ? 'failed' : 'pending' } satisfies LayoutCheck
}
