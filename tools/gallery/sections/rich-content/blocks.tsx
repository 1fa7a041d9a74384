/*
 * Shows what a block looks like when its view fails, when its value or code is still on the way,
 * and when a value has no view of its own. The failing examples put a component that throws inside
 * a block frame, so what appears comes from the frame and the block's text. The growing example
 * does the same with a text cut short, and a button switches between the cut and the whole. The
 * waiting and value examples call the placeholders and generic views directly.
 */
import { Button } from '@quendal/design-system/control-button'
import { StructuredValueView } from '@quendal/rich-content/blocks/app-bindings/values'
import { BlockLoadingFrame } from '@quendal/rich-content/blocks/failures'
import { ContentIrHostBoundary } from '@quendal/rich-content/blocks/kind-views/content-ir-host'
import { ContentIrGenericView } from '@quendal/rich-content/blocks/kind-views/generic-view'
import { StillArriving } from '@quendal/rich-content/blocks/kind-views/still-arriving'
import { useEnsureKindRenderable } from '@quendal/rich-content/blocks/kind-views/use-ensure-kind-renderable'
import { loadingPlaceholderForSlug, resolveLoadingSlugForKind } from '@quendal/rich-content/kinds/loading'
import { useKindVersion } from '@quendal/rich-content/kinds/registries/use-kind-version'
import { BlockFrame } from '@quendal/rich-content/renderer/block-frame/block-frame'
import { useState } from 'react'
import { Example } from '../../example'
import { BlockWorkbench } from '../../samples/block-workbench'

export const title = 'Blocks'

/**
 * The __kind entry names the kind of a value. The recipe and the quiz differ in whether the
 * demonstration's host draws them, as the note on the values says.
 */
const RECIPE = { __kind: 'cooking_recipe', title: 'Caldo verde', ingredients: ['kale', 'potatoes', 'chouriço'] }
const QUIZ = { __kind: 'quiz_set', title: 'Rivers', questions: [] }

/**
 * The station number lies far above the largest integer a JavaScript number holds exactly: parsed
 * and printed again it reads 12345678901234567000. A fallback that shows the block's own text
 * keeps the last digits.
 */
const BROKEN = [
  ['A table', { type: 'table', content: '| Day | High |\n| --- | --- |\n| Monday | 4.1 m |' }],
  ['JSON', { type: 'json', content: '{"high":4.1,"station":12345678901234567890}' }],
  ['A value of a kind', { type: 'json', content: JSON.stringify(QUIZ) }],
  ['Nothing', { type: 'chart', content: '' }],
] as const

/**
 * Throws while rendering because that is where React error boundaries catch; an error from an
 * event handler would pass them by. The return type never still lets it stand as an element.
 */
function Broken(): never {
  throw new Error('This view throws on purpose.')
}

/**
 * Asks for the kind's code first and then looks up the placeholder anew at each render. If the
 * lookup gives another component later, React unmounts the old placeholder and mounts the new one.
 */
function ArrivingKind({ kind }: { kind: string }) {
  useEnsureKindRenderable(kind)
  useKindVersion(kind)
  const Placeholder = loadingPlaceholderForSlug(resolveLoadingSlugForKind(kind).slug)
  return <Placeholder kind={kind} />
}

function Growing() {
  const whole = JSON.stringify(QUIZ)
  // The whole text has 53 characters, and the first 26 end inside the "title" key, just after the
  // complete __kind entry. So the kind can already be read while the JSON cannot be parsed yet. A
  // shorter cut could lose the kind as well.
  const [length, setLength] = useState(26)
  // Derived from the length and not stored, so the button's label, its action and the frame's
  // stream flag cannot disagree.
  const isStreaming = length < whole.length
  return (
    <div className="flex min-w-0 flex-col gap-2">
      <Button className="self-start" onClick={() => setLength(isStreaming ? whole.length : 26)}>
        {isStreaming ? 'Let the rest arrive' : 'Begin again'}
      </Button>
      <BlockFrame index={0} block={{ type: 'json', content: whole.slice(0, length) }} isStreamActive={isStreaming}>
        <Broken />
      </BlockFrame>
    </div>
  )
}

/**
 * The last value is given a route that already says its read failed, so the generic view can be
 * seen in that state without anything having to fail.
 */
export default function Blocks() {
  return (
    <>
      <BlockWorkbench />
      <Example
        title="Views that throw"
        note="Each block keeps its place, and shows the best that its text allows."
        className="grid items-start gap-4 md:grid-cols-2"
      >
        {BROKEN.map(([name, block], index) => (
          <div key={name} className="min-w-0">
            <h4 className="text-callout text-label-secondary">{name}</h4>
            <BlockFrame index={index} block={block}>
              <Broken />
            </BlockFrame>
          </div>
        ))}
      </Example>
      <Example
        title="A value that arrives"
        note="While it is half there, a view may fail at it, and nobody hears of that."
        className="block"
      >
        <Growing />
      </Example>
      <Example
        title="Blocks that wait"
        note="For their code, for the rest of a value, and for what the tables say of a kind."
        className="grid items-start gap-4 md:grid-cols-2"
      >
        <BlockLoadingFrame family="chart" minHeight={120} />
        <ContentIrHostBoundary>
          <StillArriving>
            <StructuredValueView value={{ high: 4.1, low: 0.7 }} />
          </StillArriving>
        </ContentIrHostBoundary>
        <ArrivingKind kind="quiz_set" />
        <ArrivingKind kind="cooking_recipe" />
      </Example>
      <Example
        title="Values"
        note="One of a kind that the demonstration’s host draws, one that nobody draws, and one whose view could not be read."
        className="grid items-start gap-4 md:grid-cols-2"
      >
        <StructuredValueView value={RECIPE} />
        <StructuredValueView value={QUIZ} />
        <ContentIrHostBoundary>
          <ContentIrGenericView
            content={JSON.stringify(QUIZ)}
            metadata={{ __ir_route: { by: 'generic', key: 'generic_structured', reason: 'read-failed' } }}
          />
        </ContentIrHostBoundary>
      </Example>
    </>
  )
}
