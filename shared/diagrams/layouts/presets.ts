import { type EngineDirection, type EngineSettings, SETTING } from './engine/settings'

interface LayoutPreset {
  readonly id: string
  readonly label: string
  readonly hint: string
  readonly options: EngineSettings
}

const LAYERED: EngineSettings = {
  [SETTING.algorithm]: 'layered',
  [SETTING.placement]: 'NETWORK_SIMPLEX',
  [SETTING.lineShape]: 'ORTHOGONAL',
  'elk.layered.crossingMinimization.strategy': 'LAYER_SWEEP',
  [SETTING.modelOrder]: 'NODES_AND_EDGES',
}

/** Room between layers, between boxes, between a line and a box, and between lines. */
const spaced = (layers: number, nodes: number, edgeToNode: number, edges: number): EngineSettings => ({
  [SETTING.betweenLayers]: String(layers),
  [SETTING.nodeToNode]: String(nodes),
  [SETTING.edgeToNode]: String(edgeToNode),
  [SETTING.edgeToEdge]: String(edges),
})

const towards = (direction: EngineDirection): EngineSettings => ({ [SETTING.direction]: direction })

/** The settings within the sections of `fit-screen`, `wrap` and `cascade`, which say the direction themselves. */
export const SECTION_SETTINGS: EngineSettings = { ...LAYERED, ...spaced(70, 36, 20, 12) }

/** The arrangements that a person can choose, in the order of the menu. The first is the usual one. */
export const LAYOUT_PRESETS = [
  {
    id: 'flow-right',
    label: 'Flow right',
    hint: 'Left to right, one column per stage',
    options: { ...LAYERED, ...towards('RIGHT'), ...spaced(110, 56, 32, 18) },
  },
  {
    id: 'flow-down',
    label: 'Flow down',
    hint: 'Top to bottom, like a checklist',
    options: { ...LAYERED, ...towards('DOWN'), ...spaced(90, 70, 32, 18) },
  },
  {
    id: 'compact',
    label: 'Compact',
    hint: 'Left to right, tightly packed',
    options: { ...LAYERED, ...towards('RIGHT'), ...spaced(64, 28, 16, 10) },
  },
  {
    id: 'branches',
    label: 'Branches',
    hint: 'A tree that fans out from the start',
    options: {
      [SETTING.algorithm]: 'mrtree',
      ...towards('RIGHT'),
      [SETTING.nodeToNode]: '48',
      'elk.mrtree.searchOrder': 'DFS',
    },
  },
  {
    id: 'columns',
    label: 'Columns',
    hint: 'Straight lanes with room between connections',
    options: { ...LAYERED, ...towards('RIGHT'), ...spaced(170, 48, 44, 26), [SETTING.placement]: 'BRANDES_KOEPF' },
  },
  {
    id: 'fit-screen',
    label: 'Fit to screen',
    hint: "Columns that fill the screen's height",
    options: SECTION_SETTINGS,
  },
  { id: 'wrap', label: 'Wrap', hint: 'Rows that wrap like a page of text', options: SECTION_SETTINGS },
  { id: 'cascade', label: 'Cascade', hint: 'Rows that step right as they go down', options: SECTION_SETTINGS },
] as const satisfies readonly LayoutPreset[]

type LayoutPresetId = (typeof LAYOUT_PRESETS)[number]['id']

export const isArrangementPreset = (id: unknown): id is LayoutPresetId => LAYOUT_PRESETS.some((one) => one.id === id)

/** The preset of that id; the usual one for any other. */
export const arrangementPreset = (id: string | undefined): LayoutPreset =>
  LAYOUT_PRESETS.find((one) => one.id === id) ?? LAYOUT_PRESETS[0]
