/*
 * Draws the loading placeholder of each slug in KIND_LOADING_SLUGS once per phase, below a
 * separate example of the diagram's own loading view.
 */
import {
  KIND_LOADING_SLUGS,
  type KindLoadingPhase,
  loadingPlaceholderForSlug,
} from '@quendal/rich-content/kinds/loading'
import DiagramLoadingVisualization from '@quendal/rich-content/kinds/loading/diagram-loading'
import { Example } from '../../example'

export const title = 'Kind placeholders'

/**
 * The order here is the order on the page, and the second entry of each pair is the heading.
 */
const PHASES: readonly (readonly [KindLoadingPhase, string])[] = [
  ['arriving', 'Arriving'],
  ['reserved', 'Held for later'],
]

export default function KindPlaceholders() {
  const kinds = PHASES.map(([phase, name]) => (
    <Example
      key={phase}
      title={name}
      className="grid items-start justify-items-start gap-4 md:grid-cols-2 xl:grid-cols-3"
    >
      {KIND_LOADING_SLUGS.map((slug) => {
        // The lookup has to return the same component for a slug each time, or React would mount
        // the placeholder anew on each render.
        const Placeholder = loadingPlaceholderForSlug(slug)
        return <Placeholder key={slug} kind={slug} phase={phase} />
      })}
    </Example>
  ))
  return (
    <>
      <Example title="An interactive diagram">
        <DiagramLoadingVisualization />
      </Example>
      {kinds}
    </>
  )
}
