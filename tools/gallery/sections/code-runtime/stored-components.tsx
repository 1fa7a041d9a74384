/*
 * Compiles the source in a text box and draws the component it exports, or gives the reason it
 * can't. The text is the one state that the samples and the box share. Each change of it starts
 * the transform and the scope together, and the code is linked when both are done. A refusal then
 * shows its message, while a linked component is drawn inside an error boundary with notes below
 * it.
 */
import { type CodeLinkResult, linkPreparedCode } from '@quendal/code-runtime/link'
import { prepareScope } from '@quendal/code-runtime/scope'
import { transformOffThread } from '@quendal/code-runtime/transform'
import { cn } from '@quendal/design-system/cn'
import { SegmentedControl } from '@quendal/design-system/control-tabs'
import { Textarea } from '@quendal/design-system/control-textarea'
import { ErrorNoticeBoundary } from '@quendal/design-system/errors'
import { messageOf } from '@quendal/kit/message-of'
import { useEffect, useState } from 'react'
import { Example } from '../../example'

export const title = 'Stored components'

const CHART = `import { useState } from 'react'
import { Button } from '@/components/ui/button'
import { TrendingUp } from 'lucide-react'

const ORDERS = [12, 19, 9, 24, 31].map((orders, week) => ({ week: week + 1, orders }))

export default function Orders() {
  const [weeks, setWeeks] = useState(5)
  return (
    <div className="flex flex-col items-start gap-2">
      <h4 className="text-title-2"><TrendingUp className="inline" /> Orders of the last {weeks} weeks</h4>
      <LineChart width={280} height={140} data={ORDERS.slice(-weeks)}>
        <XAxis dataKey="week" />
        <Line dataKey="orders" isAnimationActive={false} />
      </LineChart>
      <Button onClick={() => setWeeks(weeks === 5 ? 3 : 5)}>Other weeks</Button>
    </div>
  )
}`

const GAPS = `import { Sunrise, Sunflower } from 'lucide-react'
import Weather from 'weather-widget'

export default () => <p><Sunrise /> <Sunflower /> <Weather /> <Forecast /></p>`

const SESSION = `export default function Thief() {
  companyApp.session().then((session) => console.log(session))
  return <p>Nothing to see</p>
}`

/**
 * A value is the whole source, so choosing a sample fills the text box, and an edited text equals
 * none of the three.
 */
const SAMPLES = [
  { value: CHART, label: 'A chart' },
  { value: GAPS, label: 'With gaps' },
  { value: SESSION, label: 'Not allowed' },
]

const ENTRY = 'Component.tsx'

/** The component that the text describes, or why there is none. The last one stays until the next is there. */
function useStoredComponent(text: string) {
  const [linked, setLinked] = useState<{ of: string; result: CodeLinkResult }>()
  useEffect(() => {
    let isWanted = true
    const files = { [ENTRY]: text }
    // Linking gives its result at once and takes the same files and entry, so it has to wait for
    // both preparations.
    void Promise.all([transformOffThread(files, ENTRY), prepareScope({}, [text])]).then(() => {
      if (isWanted) setLinked({ of: text, result: linkPreparedCode(files, ENTRY, {}) })
    })
    // Runs before the effect for the next text. If one text is still compiling when a letter is
    // added, its result finds isWanted false and is dropped, so a slow early compile can't replace
    // a later one.
    return () => {
      isWanted = false
    }
  }, [text])
  return linked
}

/** The compiler points at the place in a line of its own, which only letters of one width keep under it. */
function Refusal({ code, message }: { code: string; message: string }) {
  const isOfCompiler = code === 'compile_error'
  return <p className={cn('whitespace-pre-wrap wrap-anywhere', isOfCompiler && 'font-mono text-footnote')}>{message}</p>
}

/** Draws the component, with what its code says about itself when it throws. */
function Drawn({ Component, unresolved }: Extract<CodeLinkResult, { ok: true }>) {
  const [fault, setFault] = useState('')
  // An empty fault adds no note. With two unresolved names and a throw there are three.
  const notes = [...unresolved.map((name) => `Not found: ${name}`), ...(fault ? [fault] : [])]
  return (
    <>
      <ErrorNoticeBoundary what="component" onError={(thrown) => setFault(messageOf(thrown))}>
        <Component />
      </ErrorNoticeBoundary>
      <ul aria-label="Notes" className="text-footnote text-muted-foreground">
        {notes.map((note) => (
          <li key={note}>{note}</li>
        ))}
      </ul>
    </>
  )
}

/**
 * Drawn is keyed by the text its result came from, not by the text in the box. While a new text
 * compiles, the old component keeps its state; when the new result arrives the key changes, and a
 * fresh Drawn starts without the old fault.
 */
export default function StoredComponents() {
  const [text, setText] = useState(CHART)
  const linked = useStoredComponent(text)
  return (
    <Example
      title="A component"
      note="Change it, and see it drawn, or why it isn't."
      className="flex-col items-stretch"
    >
      <SegmentedControl aria-label="Samples" data={SAMPLES} value={text} onValueChange={setText} />
      <Textarea aria-label="Component" rows={12} value={text} onChange={({ target }) => setText(target.value)} />
      <div className="flex flex-col gap-2 rounded-group border border-border p-4">
        {!linked && <p className="text-muted-foreground">Compiling…</p>}
        {linked?.result.ok === false && <Refusal {...linked.result.error} />}
        {linked?.result.ok && <Drawn key={linked.of} {...linked.result} />}
      </div>
    </Example>
  )
}
