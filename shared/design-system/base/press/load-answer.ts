import { runWhenIdle } from './run-when-idle'

type PressAnswer = typeof import('./answer')

let loaded: PressAnswer | undefined

export const loadedPressAnswer = (): PressAnswer | undefined => loaded

/** A plain import, not `loadChunk`: that would wait for the network, and the button stay busy meanwhile. */
export async function importPressAnswer(): Promise<PressAnswer> {
  loaded ??= await import('./answer')
  return loaded
}

/** The press answer; nothing when it cannot be loaded now. Every press asks again. */
export function loadPressAnswer(): Promise<PressAnswer | undefined> {
  return importPressAnswer().catch(() => undefined)
}

runWhenIdle(loadPressAnswer)
