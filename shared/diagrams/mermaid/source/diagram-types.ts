/*
 * Joins the words about each kind of diagram with its starter text into one table, built once when
 * the module loads. The keys of `STARTERS` make up the type union, and `TYPES` needs an entry for
 * each of them, so a type added there without words here doesn't compile. Lookups by name and the
 * list of featured types both read the joined table.
 */
import { ownValue } from '@quendal/kit/own-value'
import { STARTERS } from './starters'

/**
 * `unknown` is one of these keys too, so a text that fits no type still has a value here, and
 * callers need no null.
 */
export type DiagramType = keyof typeof STARTERS

interface DiagramTypeInfo {
  readonly label: string
  /** An icon's name. */
  readonly glyph: string
  readonly description: string
  /** A small whole diagram to begin with. */
  readonly starter: string
  /** `code-only`: an editor offers no form for it. */
  readonly support: 'full' | 'code-only'
  /** It is offered first. */
  readonly featured?: boolean
}

/**
 * Without `as const`, `support` would widen to `string`, and the result would no longer fit an
 * entry of `TYPES`.
 */
const full = (label: string, glyph: string, description: string) =>
  ({ label, glyph, description, support: 'full' }) as const
const codeOnly = (label: string, glyph: string, description: string) =>
  ({ label, glyph, description, support: 'code-only' }) as const

/**
 * The order of the entries matters: `Object.entries` and `Object.fromEntries` keep it, so moving a
 * line here moves that type in `DIAGRAM_TYPES`.
 */
const TYPES: Readonly<Record<DiagramType, Omit<DiagramTypeInfo, 'starter'>>> = {
  flowchart: full('Flowchart', 'Workflow', 'Steps, decisions, and arrows — processes and logic flows.'),
  mindmap: full('Mind Map', 'Network', 'A central idea branching into topics and subtopics.'),
  sequence: full('Sequence Diagram', 'ArrowLeftRight', 'Who talks to whom, in what order — interactions over time.'),
  pie: full('Pie Chart', 'ChartPie', 'Proportions of a whole, as labeled slices.'),
  timeline: full('Timeline', 'History', 'Events laid out chronologically by period.'),
  state: full('State Diagram', 'Boxes', 'States and the transitions between them.'),
  er: full('Entity Relationship', 'Database', 'Data entities and how they relate.'),
  gantt: codeOnly('Gantt Chart', 'CalendarRange', 'Tasks scheduled across time, with sections and dependencies.'),
  journey: full('User Journey', 'Footprints', "A user's experience through a process, step by step."),
  class: codeOnly('Class Diagram', 'Blocks', 'Classes, fields, methods, and relationships.'),
  quadrant: full('Quadrant Chart', 'Grid2x2', 'Items plotted across four quadrants.'),
  git: codeOnly('Git Graph', 'GitBranch', 'Branches, commits, and merges.'),
  c4: codeOnly('C4 Architecture', 'Landmark', 'System context and container architecture views.'),
  sankey: codeOnly('Sankey Diagram', 'Columns3', 'Flows and their magnitudes between stages.'),
  xychart: codeOnly('XY Chart', 'ChartColumn', 'Bar and line charts on X/Y axes.'),
  block: codeOnly('Block Diagram', 'Boxes', 'Free-form block layouts.'),
  packet: codeOnly('Packet Diagram', 'Hexagon', 'Network packet structure by bit ranges.'),
  kanban: codeOnly('Kanban Board', 'ListChecks', 'Work items organized in status columns.'),
  architecture: codeOnly('Architecture Diagram', 'Landmark', 'Services, groups, and connections in a system.'),
  radar: codeOnly('Radar Chart', 'Radar', 'Multi-axis comparison on a radial grid.'),
  requirement: codeOnly('Requirement Diagram', 'ListChecks', 'Requirements and the elements that satisfy them.'),
  zenuml: codeOnly('ZenUML Diagram', 'ArrowLeftRight', 'Sequence diagrams in ZenUML syntax.'),
  unknown: codeOnly('Diagram', 'Workflow', 'A mermaid diagram.'),
}

/**
 * This order is the one `featuredDiagramTypes` returns, whatever the order in `TYPES`. A type not
 * listed here gets no `featured` key at all, since spreading `false` adds nothing.
 */
const FEATURED: readonly DiagramType[] = ['flowchart', 'mindmap', 'sequence', 'pie', 'timeline', 'state', 'er', 'gantt']

/** Every kind of diagram that a text can be, in the order in which people are offered them. */
export const DIAGRAM_TYPES = Object.fromEntries(
  Object.entries(TYPES).map(([type, info]) => [
    type,
    {
      ...info,
      starter: STARTERS[type as DiagramType],
      ...(FEATURED.includes(type as DiagramType) && { featured: true }),
    },
  ]),
) as Readonly<Record<DiagramType, DiagramTypeInfo>>

/**
 * Takes any string, whatever the cast says. The table is a plain object that inherits names such
 * as `constructor`, so a bare index would find a function there instead of falling back to
 * `unknown`.
 */
export const getDiagramTypeInfo = (type: string): DiagramTypeInfo =>
  ownValue(DIAGRAM_TYPES, type as DiagramType) ?? DIAGRAM_TYPES.unknown

/**
 * The table holds a type only as its key, so it is put into each entry here for callers that get a
 * list.
 */
export const featuredDiagramTypes = (): (DiagramTypeInfo & { readonly type: DiagramType })[] =>
  FEATURED.map((type) => ({ type, ...DIAGRAM_TYPES[type] }))
