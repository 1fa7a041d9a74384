import { SafeBlockRenderer } from '@quendal/rich-content/renderer/block-frame/safe-block-renderer'
import { useEffect, useState } from 'react'
import { Example } from '../../example'
import { registerArtifactsHost } from './host'
import { type ArtifactSample, blockOf } from './sample'
import GUIDES from './samples/guides'

export const title = 'Guides'

const UNREADABLE: ArtifactSample = { title: 'A broken one', type: 'decision_tree', content: '{"title": "Sail today?"' }
const EMPTY: ArtifactSample = {
  title: 'A list without tasks',
  type: 'tasks',
  content: '{"__kind": "task_list", "items": []}',
}
const SAMPLES = [UNREADABLE, EMPTY, ...GUIDES]

function Guide({ sample, place }: { sample: ArtifactSample; place: number }) {
  const [content, setContent] = useState(sample.content)
  return (
    <div className="w-full min-w-0">
      <SafeBlockRenderer
        index={0}
        block={blockOf({ ...sample, content })}
        messageId={`00000000-0000-4000-9000-${String(place).padStart(12, '0')}`}
        onContentChange={() => {}}
        replaceBlockContent={(_, next) => setContent(next)}
      />
    </div>
  )
}

export default function Guides() {
  const [isReady, setReady] = useState(false)
  useEffect(() => {
    const takeBack = registerArtifactsHost(() => {})
    setReady(true)
    return takeBack
  }, [])
  if (!isReady) return null
  return (
    <>
      <p className="text-callout text-muted-foreground">
        Open this page in a second window, and tick something in both: all ticks stay.
      </p>
      {SAMPLES.map((sample, place) => (
        <Example key={sample.title} title={sample.title} className="block">
          <Guide sample={sample} place={place} />
        </Example>
      ))}
    </>
  )
}
