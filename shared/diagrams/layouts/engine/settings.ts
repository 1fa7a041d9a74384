/** What the layout engine is told, by its own names. All values are texts, also the numbers. */
export type EngineSettings = Readonly<Record<string, string>>

/** The engine's names of the settings that arrangements use. */
export const SETTING = {
  algorithm: 'elk.algorithm',
  direction: 'elk.direction',
  betweenLayers: 'elk.layered.spacing.nodeNodeBetweenLayers',
  nodeToNode: 'elk.spacing.nodeNode',
  edgeToNode: 'elk.spacing.edgeNode',
  edgeToEdge: 'elk.spacing.edgeEdge',
  aspectRatio: 'elk.aspectRatio',
  placement: 'elk.layered.nodePlacement.strategy',
  dampening: 'elk.layered.nodePlacement.linearSegments.deflectionDampening',
  straightening: 'elk.layered.nodePlacement.bk.edgeStraightening',
  modelOrder: 'elk.layered.considerModelOrder.strategy',
  lineShape: 'elk.edgeRouting',
  straightness: 'elk.layered.priority.straightness',
} as const

export type EngineDirection = 'RIGHT' | 'LEFT' | 'DOWN' | 'UP'

export const algorithmOf = (settings: EngineSettings): string => settings[SETTING.algorithm] ?? 'layered'
export const directionOf = (settings: EngineSettings): string => settings[SETTING.direction] ?? 'RIGHT'

export const isLayered = (settings: EngineSettings): boolean => algorithmOf(settings) === 'layered'
export const isSideways = (settings: EngineSettings): boolean => ['RIGHT', 'LEFT'].includes(directionOf(settings))

/** Whether the stages stand in columns. */
export const isSidewaysLayered = (settings: EngineSettings): boolean => isLayered(settings) && isSideways(settings)

const TIGHT = {
  [SETTING.betweenLayers]: 32,
  [SETTING.nodeToNode]: 12,
  [SETTING.edgeToNode]: 12,
  [SETTING.edgeToEdge]: 8,
}

/** The settings with no more room between things than a packed part of a graph needs. */
export function capSpacing(settings: EngineSettings): EngineSettings {
  const capped = Object.entries(TIGHT).map(([name, cap]) => {
    const asked = Number.parseFloat(settings[name] ?? '')
    return [name, String(Number.isNaN(asked) ? cap : Math.min(asked, cap))]
  })
  return { ...settings, ...Object.fromEntries(capped) }
}
