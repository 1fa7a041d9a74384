import type { WorkerAnswer } from '@quendal/kit/worker-queue'
import type { LanguageRegistration, ThemedToken } from 'shiki/types'

/** What the page asks of the worker that reads code. */
export type HighlightRequest =
  | {
      readonly ask: 'start'
      /** Names the text from here on. */
      readonly text: number
      readonly language: string
      readonly theme: string
      /** The language's, with those that it needs. The page loads grammars, since it knows how to get missing parts. */
      readonly grammar?: readonly LanguageRegistration[]
    }
  | { readonly ask: 'read'; readonly text: number; readonly slice: string }

export type HighlightResult =
  | { readonly at: 'started'; readonly background: { readonly light: string; readonly dark: string } }
  | { readonly at: 'read'; readonly stable: readonly ThemedToken[]; readonly unstable: readonly ThemedToken[] }
  /** This worker has no such text, or not its grammar. */
  | { readonly at: 'unknown' }

export type HighlightAnswer = WorkerAnswer<HighlightResult>
