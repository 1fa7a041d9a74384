import type { BuiltBridge } from '@quendal/bridges/contract'
import type { PageConnection } from '@quendal/data'
import { peopleErrorSentence } from '@quendal/kit/error-sentences'
import { useState } from 'react'
import { KitButton } from '../../kit/button'
import { KitText } from '../../kit/text'
import { Section } from './section'

const NOTE_KEY = 'stand-in note'

/** Every operation of the bridge, each with its answer in words. Signing in and out stand with the account. */
function operationsOf(bridge: BuiltBridge, connection: PageConnection | null): Record<string, () => Promise<string>> {
  const userId = connection?.userId ?? ''
  const nameOf = (id: string) =>
    connection?.organization.snapshot().memberships.find((one) => one.id === id)?.name ?? id
  return {
    async Session() {
      const session = await bridge.session()
      if (!session) return 'Nobody is signed in.'
      return session.offline ? 'Signed in, with the last token held.' : 'Signed in.'
    },
    'Sign-In Problem': async () => (await bridge.signInProblem()) ?? 'The last sign-in left no problem.',
    'Not Kept': async () => (await bridge.notKept()) ?? 'There is nothing to say about keeping the sign-in.',
    'Chat On': async () => ((await bridge.chatOn()) ? 'This app has a chat.' : 'This app has no chat.'),
    async 'Open Chat'() {
      await bridge.openChat()
      return (await bridge.chatOn()) ? 'The chat is open.' : 'This app has no chat.'
    },
    async 'Held Organization'() {
      const held = await bridge.heldOrganization(userId)
      return held ? `${nameOf(held)} is held.` : 'No organization is held.'
    },
    async 'Hold Organization'() {
      const organizationId = connection?.organization.current()
      if (!organizationId) return 'There is no organization to hold.'
      await bridge.holdOrganization(userId, organizationId)
      return `${nameOf(organizationId)} is held now.`
    },
    'Pages Version': async () => `Drawn from ${(await bridge.pagesVersion()) ?? 'pages without a version'}.`,
    async 'Keep a Note'() {
      await bridge.keep(NOTE_KEY, { status: 200, headers: {}, body: `Kept at ${new Date().toLocaleTimeString()}.` })
      return 'The note is kept.'
    },
    'Kept Note': async () => (await bridge.kept(NOTE_KEY))?.body ?? 'No note is kept.',
    'Draw Again': () => bridge.reload().then(() => 'Drawing the page again…'),
  }
}

function failureInWords(failure: unknown): string {
  console.error('[built] the application did not answer', failure)
  return peopleErrorSentence(failure)
}

export function BridgeOperations({ bridge, connection }: { bridge: BuiltBridge; connection: PageConnection | null }) {
  const [said, setSaid] = useState('The answer shows here.')
  return (
    <Section title="Ask the application">
      <div className="flex flex-wrap gap-2 py-2">
        {Object.entries(operationsOf(bridge, connection)).map(([label, ask]) => (
          <KitButton key={label} onClick={() => void ask().catch(failureInWords).then(setSaid)}>
            {label}
          </KitButton>
        ))}
      </div>
      <KitText as="p" live="polite" tone="secondary" data-built-answer="" className="mt-auto py-2">
        {said}
      </KitText>
    </Section>
  )
}
