/*
 * Shows code blocks with code of your own, with fixed samples, in a compact header and another
 * theme, as inline snippets, and with the output of a run. The first block does not draw the
 * textarea's content directly: the typed code goes through the stream hook, and the block gets
 * what has arrived plus a flag for whether more is coming. The other examples take constants and
 * hold no state here.
 */
import { Button } from '@quendal/design-system/control-button'
import { Input } from '@quendal/design-system/control-input'
import { Textarea } from '@quendal/design-system/control-textarea'
import CodeRunOutput from '@quendal/rich-content/code/answer-tools/code-run-output'
import BareCodeBlock from '@quendal/rich-content/code/bare-code-block'
import { CodeHeaderProvider, CodeThemeProvider } from '@quendal/rich-content/code/code-options'
import { InlineCodeSnippet } from '@quendal/rich-content/code/inline-code-snippet'
import { useState } from 'react'
import { Example } from '../../example'
import { work } from '../../samples'
import { useStream } from '../../samples/use-stream'

/** Characters that arrive at a time. */
const PIECE = 6

export const title = 'Code blocks'

/**
 * The backticks and the dollar sign are escaped so that they stay part of the sample; unescaped,
 * the inner template would end this string or be filled in here.
 */
const SAMPLE = `import { readFile } from 'node:fs/promises'

/** The orders of one day, the largest first. */
export async function ordersOf(day: string): Promise<Order[]> {
  const text = await readFile(\`orders/\${day}.json\`, 'utf8')
  const orders: Order[] = JSON.parse(text)
  return orders.toSorted((one, other) => other.amount - one.amount)
}
`

const SCHEMA = `{
  "__kind": "recipe",
  "properties": {
    "title": { "type": "string" },
    "servings": { "type": "number", "default": 4 }
  },
  "required": ["title"]
}`

const CHANGE = `--- a/menu.txt
+++ b/menu.txt
@@ -1,2 +1,2 @@
 Soup of the day
-Grilled cheese
+Grilled cheese with tomato`

export default function CodeBlocks() {
  const [code, setCode] = useState(SAMPLE)
  // Free text that reaches the block at each key press, so half-typed names such as "t" get there
  // too.
  const [language, setLanguage] = useState('ts')
  // The button starts the stream; the textarea keeps showing the full code while the block follows
  // what has arrived.
  const { arrived, streams, start } = useStream(code, PIECE)
  // The providers reach just the block inside them, so the compact header and the theme leave the
  // other examples alone. The run result is written by hand and nothing is executed; it pairs the
  // status "done" with exit code 1, since a run can finish and still fail, and it fills both
  // output streams.
  return (
    <>
      <Example
        title="Your own"
        note="Paste code, name its language, and let it stream."
        className="flex-col items-stretch"
      >
        <Textarea aria-label="Code" rows={6} value={code} onChange={({ target }) => setCode(target.value)} />
        <div className="flex flex-wrap items-center gap-2">
          <Input
            aria-label="Language"
            className="w-40"
            value={language}
            onChange={({ target }) => setLanguage(target.value)}
          />
          <Button onClick={start}>Stream it</Button>
        </div>
        <BareCodeBlock code={arrived} language={language} meta='title="orders/day.ts"' isStreamActive={streams} />
      </Example>
      <Example title="Words of kinds, and changes" className="flex-col items-stretch">
        <BareCodeBlock code={SCHEMA} language="json" showSource />
        <BareCodeBlock code={CHANGE} language="diff" meta="showLineNumbers {5}" />
      </Example>
      <Example title="Compact, in another theme" className="flex-col items-stretch">
        <CodeHeaderProvider value="compact">
          <CodeThemeProvider value="github">
            <BareCodeBlock code={SAMPLE} language="ts" />
          </CodeThemeProvider>
        </CodeHeaderProvider>
      </Example>
      <Example title="In running text, and what a run gave" className="flex-col items-stretch">
        <InlineCodeSnippet code="npm run gallery" language="bash" />
        <InlineCodeSnippet code="Dear {{guest_name}}, your table is ready." renderVariables />
        <CodeRunOutput
          state={{
            status: 'done',
            place: 'on this computer',
            result: { exitCode: 1, durationMs: 42, command: 'node -', stdout: '3 orders\n', stderr: 'No such day' },
          }}
          onClose={work}
        />
      </Example>
    </>
  )
}
