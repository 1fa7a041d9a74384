/*
 * Draws one interactive diagram for each entry of a table of samples.
 */
import InteractiveDiagramBlock from '@quendal/diagrams/diagram-block'
import { GraphContextMenu } from '@quendal/diagrams/graph-canvas/menus/graph-context-menu'
import { registerKindHost } from '@quendal/rich-content/host'
import { Example } from '../../example'
import { FAMILY, HARBOUR_TEAM, HARBOUR_YEARS, ORDER_FLOW, ORDER_TABLES, SYSTEM_GROUPS } from '../../samples/diagrams'

export const title = 'Diagrams: every face'

// Runs while the module loads, and so before a block below is rendered.
registerKindHost({ unifiedBlocks: true, graphMenu: GraphContextMenu })

/**
 * Each key is both the title of the example and its React key.
 */
const DIAGRAMS = {
  'Boxes in their shapes': ORDER_FLOW,
  Groups: SYSTEM_GROUPS,
  'People of a team': HARBOUR_TEAM,
  'People of a family': FAMILY,
  Events: HARBOUR_YEARS,
  Tables: ORDER_TABLES,
}

export default () =>
  Object.entries(DIAGRAMS).map(([what, diagram]) => (
    <Example key={what} title={what} className="block">
      <InteractiveDiagramBlock diagram={diagram} />
    </Example>
  ))
