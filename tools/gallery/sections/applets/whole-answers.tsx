import { createOrvekTransport } from '@quendal/backend/transport'
import { Button } from '@quendal/design-system/control-button'
import { DEMO_ORGANIZATIONS, DEMO_PEOPLE } from '@quendal/local-platform/demo'
import { RichContent } from '@quendal/rich-content/rich-content/rich-content'
import { useLayoutEffect, useState } from 'react'
import diagram from '../../../../local-platform/demo/answers/diagram.md?raw'
import document from '../../../../local-platform/demo/answers/document.md?raw'
import markdown from '../../../../local-platform/demo/answers/markdown.md?raw'
import mermaid from '../../../../local-platform/demo/answers/mermaid.md?raw'
import quiz from '../../../../local-platform/demo/answers/quiz.md?raw'
import tables from '../../../../local-platform/demo/answers/tables.md?raw'
import { registerContentHost } from '../../../../renderer/built/content-host/register'
import { SaveToTableHost } from '../../../../renderer/built/content-host/save-to-table'
import { Example } from '../../example'
import { createPretendBlockStore } from '../../samples/pretend-block-store'
import { useStream } from '../../samples/use-stream'

export const title = 'Whole answers'

const PIECE = 8

const ANSWERS = { Quiz: quiz, Diagram: diagram, Mermaid: mermaid, Tables: tables, Document: document, Text: markdown }
type Name = keyof typeof ANSWERS
export const NAMES = Object.keys(ANSWERS) as Name[]

/** The lines that begin with "@" are for whoever plays the agent. */
const wordsOf = (script: string) => script.replace(/^@.*\n/gm, '')

const messageOf = (name: Name) => `00000000-0000-4000-8001-${String(NAMES.indexOf(name)).padStart(12, '0')}`

export const PAGE = {
  appName: 'the gallery',
  client: createPretendBlockStore('gallery-answers').client,
  transport: createOrvekTransport({
    baseUrl: `${location.origin}/agents`,
    credentials: { kind: 'scoped', token: 'ada' },
  }),
  userId: DEMO_PEOPLE.ada.id,
  organizationId: () => DEMO_ORGANIZATIONS.northwind.id,
}

export function Answer({ name }: { name: Name }) {
  const { arrived, streams, start } = useStream(wordsOf(ANSWERS[name]), PIECE)
  return (
    <>
      <Button className="self-start" disabled={streams} onClick={start}>
        Let it arrive
      </Button>
      <RichContent level="full" source={arrived} isStreaming={streams} messageId={messageOf(name)} />
    </>
  )
}

export default function Answers() {
  const [isReady, setReady] = useState(false)
  const [name, setName] = useState<Name>('Quiz')
  useLayoutEffect(() => {
    const takeBack = registerContentHost(PAGE)
    setReady(true)
    return takeBack
  }, [])
  return (
    <Example
      title="With all that the application has for them"
      note="Use what is in them, also while they arrive, and reload the page: it is as you left it."
      className="flex-col flex-nowrap items-stretch gap-4"
    >
      <div className="flex flex-wrap gap-1">
        {NAMES.map((each) => (
          <Button key={each} pressed={each === name} onClick={() => setName(each)}>
            {each}
          </Button>
        ))}
      </div>
      {isReady && <Answer key={name} name={name} />}
      <SaveToTableHost page={PAGE} />
    </Example>
  )
}
