import { WelcomeLayout } from '@quendal/auth/welcome'
import type { FirstScreenBridge, FirstScreenState } from '@quendal/bridges/contract'
import { isImeKey } from '@quendal/kit/keys'
import { type KeyboardEvent, useRef, useState } from 'react'
import { flushSync } from 'react-dom'
import { KitButton } from '../pieces/button'
import { KitTextBox } from '../pieces/fields'
import { KitText } from '../pieces/text'
import { reported } from '../reported'
import { Account } from './account'
import { StartersSection } from './home/starters-section'

const APP_IDEAS = [
  { label: 'Client tracker', text: 'Client tracker with due dates' },
  { label: 'Expense log', text: 'Expense log with receipts, categories and monthly totals' },
  { label: 'Team schedule', text: 'Team schedule with shifts by person and week' },
  { label: 'Intake form', text: 'Intake form for new clients that saves each answer to a list' },
] as const

function submitOnEnter(event: KeyboardEvent<HTMLTextAreaElement>): void {
  if (event.key !== 'Enter' || event.shiftKey || isImeKey(event)) return
  event.preventDefault()
  event.currentTarget.form?.requestSubmit()
}

/** For a person who has no apps yet and may make one. */
export function FirstAppScreen({ bridge, state }: { bridge: FirstScreenBridge; state: FirstScreenState }) {
  const [text, setText] = useState('')
  const box = useRef<HTMLTextAreaElement>(null)
  const build = reported(() => bridge.build(text))

  function offer(idea: string): void {
    setText(idea)
    box.current?.focus()
  }

  /** Selected, so that whoever has an idea of their own types over it. */
  function offerExample(): void {
    flushSync(() => offer(APP_IDEAS[0].text))
    box.current?.select()
  }

  return (
    <WelcomeLayout screen="build" artWidth="narrow">
      <main className="window-drag flex h-full flex-col overflow-y-auto px-5 pt-3.5 pb-6">
        <div className="flex min-h-control shrink-0 justify-end">
          {state.email && <Account bridge={bridge} email={state.email} on="panel" />}
        </div>
        <div className="window-no-drag m-auto flex w-[calc(100%-1.5rem)] max-w-115 flex-col gap-4 pt-2 pb-4">
          <KitText as="h1" variant="title-1">
            First App
          </KitText>
          <form
            data-build-box=""
            className="flex flex-col gap-2.5"
            onSubmit={(event) => {
              event.preventDefault()
              if (text.trim()) build()
              else offerExample()
            }}
          >
            <KitTextBox
              ref={box}
              rows={3}
              placeholder={APP_IDEAS[0].text}
              aria-label="App idea"
              autoFocus
              value={text}
              onText={setText}
              onKeyDown={submitOnEnter}
            />
            <KitButton type="submit" variant="primary" size="lg" data-action="build" className="min-w-24 self-end">
              Build
            </KitButton>
          </form>
          <div data-ideas="" className="flex flex-wrap gap-1.5">
            {APP_IDEAS.map(({ label, text }) => (
              <KitButton
                key={label}
                data-idea={label}
                className="rounded-full px-2.5 text-callout"
                onClick={() => offer(text)}
              >
                {label}
              </KitButton>
            ))}
          </div>
          <StartersSection bridge={bridge} starters={state.starters} className="-mx-1.5 mt-3" />
        </div>
      </main>
    </WelcomeLayout>
  )
}
