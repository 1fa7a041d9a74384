/*
 * Runs a whole chat against the local agent service, beside controls that spoil its streams and
 * requests, set its pace and count its turns. The conversation id lives in local storage; an
 * effect opens a `Chat` for it and closes that chat when the id or the window counter changes.
 * Envelopes from the engine go into one `LineLog`, which a box at the bottom draws. The fault and
 * pace controls speak to the service directly and not through the chat, so they can act while an
 * answer is under way.
 */
import { lockedWindows } from '@quendal/agents-ui/kept-words/open-windows'
import { createOrvekTransport } from '@quendal/backend/transport'
import { Button } from '@quendal/design-system/control-button'
import { Select } from '@quendal/design-system/control-select'
import { ConversationScopeProvider, DirectiveHostProvider } from '@quendal/icons/directives'
import type { RunStreamEnvelope } from '@quendal/intelligence/streams'
import { createListeners } from '@quendal/kit/listeners'
import { pageStorage } from '@quendal/kit/page-storage'
import type { AgentControl } from '@quendal/local-platform/agents/listener'
import type { StreamFaultKind } from '@quendal/local-platform/control/stream-faults'
import { registerKindHost } from '@quendal/rich-content/host'
import { useEffect, useLayoutEffect, useState } from 'react'
import { Chat } from '../../chat/chat'
import { ChatPanel } from '../../chat/chat-panel'
import { kitContext, kitTools, PageSide } from '../../chat/page-side'
import { readDemoMessages } from '../../chat/read-messages'
import { useAtFrame } from '../../chat/use-at-frame'
import { Example } from '../../example'
import { pretendDirectiveHost } from '../../samples/pretend-directive-host'
import { PRETEND_APP } from '../../samples/pretend-references'

export const title = 'Chat'

/**
 * Serves both as the chat's person and as the token of its transport, so the two agree.
 */
const PERSON = 'ada'
const ORG = 'aaaaaaaa-0000-4000-8000-000000000001'
/**
 * Storage key of the conversation id, by which a reloaded page finds its chat again.
 */
const CHAT = 'gallery.chat.open'
const LINES_SHOWN = 60

/**
 * These are messages and not only labels: a press sends the name itself as the text.
 */
const ANSWERS = [
  'markdown',
  'code',
  'tables',
  'kinds',
  'thinking',
  'tools',
  'retry',
  'question',
  'limit',
  'failure',
  'page',
  'page-write',
  'page-nobody',
  'directives',
  'comment',
  'long',
]

/**
 * The fault comes first and the label second, the other way round than in `REQUEST_FAULTS`. The
 * browser tests press these buttons by label.
 */
const STREAM_FAULTS: readonly (readonly [StreamFaultKind, string])[] = [
  ['cut', 'Cut'],
  ['cut-in-line', 'Cut within a line'],
  ['cut-in-character', 'Cut within a character'],
  ['end', 'End without an end'],
  ['silence', 'Fall silent'],
  ['twice', 'Send lines twice'],
  ['swapped', 'Swap two lines'],
  ['noise', 'Send noise'],
]

const TURNS = { path: '/ai', method: 'POST' }

/**
 * `before` and `after` place the fault on either side of the service's work: a lost message does
 * not arrive, while a lost response leaves a turn that was taken without the page hearing of it.
 */
const REQUEST_FAULTS: readonly (readonly [string, Parameters<AgentControl['addFault']>[0]])[] = [
  ['Refuse the next message', { ...TURNS, answer: { kind: 'status', status: 503, body: {} } }],
  ['Lose the next message', { ...TURNS, answer: { kind: 'cut', when: 'before' } }],
  ['Lose the next response', { ...TURNS, answer: { kind: 'cut', when: 'after' } }],
  ['Let the next message hang', { ...TURNS, answer: { kind: 'hang', when: 'before' } }],
]

/**
 * Values are seconds per line, kept as text for the select: 1 / 0.0005 is the 2,000 of the last
 * label, and 1 / 0.03 is about 33.
 */
const PACES = [
  { value: '1', label: 'A word a second' },
  { value: '0.03', label: '30 words a second' },
  { value: '0.0005', label: '2,000 lines a second' },
]

/**
 * The name fixes which parameters are accepted and which type comes back. `value` is optional
 * because JSON has no undefined, so a method without a result may answer without it.
 */
async function control<Name extends keyof AgentControl>(name: Name, ...parameters: Parameters<AgentControl[Name]>) {
  const headers = { 'content-type': 'application/json' }
  const answer = await fetch('/agents/control', { method: 'POST', headers, body: JSON.stringify({ name, parameters }) })
  return (await answer.json()) as { readonly value?: Awaited<ReturnType<AgentControl[Name]>> }
}

/** The last lines of all answers, as they came. */
class LineLog {
  /**
   * Replaced as a whole and not changed in place, so a new line shows as a new array and one read
   * earlier stays as it was.
   */
  #lines: readonly string[] = []
  readonly #listeners = createListeners('The list of lines threw')

  /**
   * An arrow property, so it can be handed on as `lines.add` without losing `this`.
   */
  add = ({ event, data, stream_seq: seq }: RunStreamEnvelope): void => {
    // `slice(1 - 60)` keeps the last 59, which makes 60 with the new one. `JSON.stringify` returns
    // undefined for undefined data, hence the empty text.
    this.#lines = [...this.#lines.slice(1 - LINES_SHOWN), `${seq ?? '-'} ${event} ${JSON.stringify(data) ?? ''}`]
    // Told after the change, so a listener that reads at once gets the new line.
    this.#listeners.tell()
  }

  read = () => this.#lines
  subscribe = this.#listeners.subscribe
}

/**
 * One log for the whole module, so its lines outlast closed windows and changes of conversation.
 */
const lines = new LineLog()

const directiveHost = pretendDirectiveHost('working')

/**
 * Without storage each call makes a new id, which then lasts only as long as the component's
 * state.
 */
function openChat(): string {
  const storage = pageStorage('localStorage')
  const known = storage?.getItem(CHAT)
  if (known) return known
  const id = crypto.randomUUID()
  storage?.setItem(CHAT, id)
  return id
}

/**
 * Called again with the same id, this gives a new `Chat` and transport over the same conversation,
 * so the new window starts without the old one's memory.
 */
function openWindow(conversationId: string): Chat {
  const transport = createOrvekTransport({
    baseUrl: `${location.origin}/agents`,
    credentials: { kind: 'scoped', token: PERSON },
  })
  return new Chat({
    transport,
    person: PERSON,
    organizationId: ORG,
    conversationId,
    agent: 'demo',
    surface: 'gallery',
    readMessages: () => readDemoMessages(transport, conversationId),
    storage: pageStorage('localStorage'),
    windows: lockedWindows,
    engine: { onEnvelope: lines.add, executors: kitTools },
    turn: kitContext,
  })
}

function Lines() {
  const shown = useAtFrame(lines.subscribe, lines.read)
  return (
    <pre
      // biome-ignore lint/a11y/noNoninteractiveTabindex: it scrolls, and the keyboard must reach what does.
      tabIndex={0}
      className="focus-ring h-64 overflow-auto rounded-lg border border-separator p-3 text-footnote"
    >
      {shown.join('\n')}
    </pre>
  )
}

export default function ChatSection() {
  // The function itself is passed, so React calls it for the first state and not on every drawing.
  const [conversationId, setConversationId] = useState(openChat)
  // Only its change matters: that runs the effect again and gives the panel a new key.
  const [windows, setWindows] = useState(0)
  // Undefined until the effect has run; an empty box of fixed height holds the place meanwhile.
  const [chat, setChat] = useState<Chat>()
  const [pace, setPace] = useState('0.03')
  // Undefined until counted, so that a count of 0 would still show.
  const [turns, setTurns] = useState<number>()

  // Before the first directive is drawn, which then keeps to what it has found.
  useLayoutEffect(() => registerKindHost({ app: PRETEND_APP }), [])

  // biome-ignore lint/correctness/useExhaustiveDependencies: each window has a chat of its own.
  useEffect(() => {
    const opened = openWindow(conversationId)
    setChat(opened)
    // Closes the chat this run opened; React calls it before the effect opens the next one.
    return () => opened.close()
  }, [conversationId, windows])

  return (
    <Example
      title="A chat with the agents of this page"
      note="Press a fault while an answer streams in, or close the window at any word: the answer ends whole, and the service has counted one turn."
      className="grid items-start gap-4 lg:grid-cols-[minmax(0,3fr)_minmax(0,2fr)]"
    >
      {chat ? (
        <DirectiveHostProvider host={directiveHost}>
          <ConversationScopeProvider conversationId={conversationId}>
            <ChatPanel key={`${conversationId} ${windows}`} chat={chat} />
          </ConversationScopeProvider>
        </DirectiveHostProvider>
      ) : (
        <div className="h-[36rem]" />
      )}
      <div className="flex min-w-0 flex-col gap-4">
        <fieldset className="flex flex-wrap gap-2">
          <legend className="pb-1 text-callout text-label-secondary">Answers</legend>
          {ANSWERS.map((name) => (
            <Button
              key={name}
              onClick={() => {
                // `send` is given no text, so the name has to be written into the chat first.
                chat?.write(name)
                void chat?.send()
              }}
            >
              {name}
            </Button>
          ))}
        </fieldset>
        <fieldset className="flex flex-wrap gap-2">
          <legend className="pb-1 text-callout text-label-secondary">Faults of the answer that streams in</legend>
          {STREAM_FAULTS.map(([fault, label]) => (
            <Button key={fault} onClick={() => control('spoilStreams', fault)}>
              {label}
            </Button>
          ))}
        </fieldset>
        <fieldset className="flex flex-wrap gap-2">
          <legend className="pb-1 text-callout text-label-secondary">Faults of requests</legend>
          {REQUEST_FAULTS.map(([label, fault]) => (
            <Button key={label} onClick={() => control('addFault', fault)}>
              {label}
            </Button>
          ))}
          <Button
            onClick={async () => {
              // Awaited in turn, so `release` is asked for only after the faults have been
              // cleared.
              await control('clearFaults')
              await control('release')
            }}
          >
            End all faults
          </Button>
        </fieldset>
        <div className="flex flex-wrap items-center gap-2">
          <Select
            aria-label="Pace"
            value={pace}
            options={PACES}
            onValueChange={async (chosen) => {
              // Set before the request, so the select shows the choice without waiting for the
              // service.
              setPace(chosen)
              await control('setLives', { answerLine: Number(chosen) })
            }}
          />
          <Button onClick={() => setWindows(windows + 1)}>Close the window and open it again</Button>
          <Button
            onClick={() => {
              // Has to go first, or `openChat` would return the stored id again.
              pageStorage('localStorage')?.removeItem(CHAT)
              setConversationId(openChat())
              // The old number belonged to the conversation left behind.
              setTurns(undefined)
            }}
          >
            New chat
          </Button>
          <Button
            onClick={async () => {
              // Refreshed before counting, so the number does not rest only on what the page held
              // until now.
              await chat?.refresh()
              setTurns(chat?.getSnapshot().messages.filter(({ role }) => role === 'user').length)
            }}
          >
            Count the turns
          </Button>
          {turns !== undefined && <span className="text-callout">The service has {turns}.</span>}
        </div>
        {chat && <PageSide key={`${conversationId} ${windows}`} chat={chat} />}
        <Lines />
      </div>
    </Example>
  )
}
