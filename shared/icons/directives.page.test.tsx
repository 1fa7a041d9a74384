/*
 * Checks the choice of glyph for a directive operation, and what the two context hooks return with
 * and without their providers.
 */
import type { ReactNode } from 'react'
import { expect, test } from 'vitest'
import { renderHook } from 'vitest-browser-react'
import {
  ConversationScopeProvider,
  DirectiveHostProvider,
  glyphForOperation,
  useConversationScope,
  useDirectiveHost,
} from './directives'
import { PlayGlyph, Trash2Glyph, WebhookGlyph } from './glyphs'

test('only an action on an agent gets the web hook', () => {
  // 'toString' is a name that plain objects inherit; it must still end at the default, the play
  // glyph.
  const operations = [
    ['action', 'agent'],
    ['action', 'task'],
    ['delete', 'agent'],
    ['toString', 'agent'],
  ] as const
  expect(operations.map(([kind, noun]) => glyphForOperation(kind, noun))).toEqual([
    WebhookGlyph,
    PlayGlyph,
    Trash2Glyph,
    PlayGlyph,
  ])
})

test('outside any provider the contexts are empty; inside, a missing conversation is null', async () => {
  const useBoth = () => [useDirectiveHost(), useConversationScope()]
  const wrapper = ({ children }: { children: ReactNode }) => (
    <DirectiveHostProvider host={{ open: true }}>
      <ConversationScopeProvider>{children}</ConversationScopeProvider>
    </DirectiveHostProvider>
  )
  // The strict comparison also rejects a `conversationId` key that is present but undefined.
  expect((await renderHook(useBoth)).result.current).toStrictEqual([{}, {}])
  // The scope provider gets no id here, so its default of null shows.
  expect((await renderHook(useBoth, { wrapper })).result.current).toEqual([{ open: true }, { conversationId: null }])
})
