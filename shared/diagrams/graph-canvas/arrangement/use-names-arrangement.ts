import type { GraphArrangement, GraphArrangementOptions } from './arrangement'
import { useGraphArrangement } from './use-graph-arrangement'

type Shared = 'nodes' | 'edges' | 'store' | 'storeKey' | 'sizeOf' | 'ports' | 'minZoom' | 'arrange' | 'onError'

interface NamesArrangementOptions
  extends Pick<GraphArrangementOptions, Shared>,
    Required<Pick<GraphArrangementOptions, 'density' | 'arrangement' | 'nameOf'>> {}

interface NamesArrangement
  extends Pick<GraphArrangement, 'nodes' | 'arranged' | 'onNodesChange' | 'resetLayout' | 'fitLayer'> {
  /** Whether boxes show their names alone, and so stand elsewhere. */
  readonly active: boolean
}

const OWN = { id: 'cards', label: 'As its cards stand' }

/** For hosts that arrange their cards themselves: it arranges the boxes only while they show their names alone. */
export function useNamesArrangement({ arrangement: wanted, ...options }: NamesArrangementOptions): NamesArrangement {
  const active = options.density === 'names'
  const { nodes, arranged, onNodesChange, resetLayout, fitLayer } = useGraphArrangement({
    ...options,
    own: OWN,
    arrangement: active ? wanted : OWN.id,
  })
  return {
    active,
    nodes: active ? nodes : options.nodes,
    arranged: !active || arranged,
    onNodesChange,
    resetLayout,
    fitLayer,
  }
}
