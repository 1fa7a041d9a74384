import { type WorkerAnswer, WorkerQueue } from '@quendal/kit/worker-queue'
import type { BibliographyEntry } from '../tree/document-tree'
import type { CitationFormatter, CitationKit } from './citation-kit'

type Citation = Parameters<CitationFormatter['cite']>

export interface CitingRequest {
  readonly engine: ConstructorParameters<CitationKit['CitationEngine']>
  /** In the order of the text. */
  readonly citations: readonly Citation[]
}

interface CitingResult {
  readonly at: 'cited'
  readonly labels: readonly string[]
  readonly bibliography: BibliographyEntry[]
}

export type CitingAnswer = WorkerAnswer<CitingResult>

/** 800 works take 3 to 6 seconds. */
export const CITING_LIMIT_MS = 20_000

const queue = new WorkerQueue<CitingRequest, CitingResult>(
  () => new Worker(new URL('./citing-worker.ts', import.meta.url), { type: 'module' }),
  CITING_LIMIT_MS,
)

const NOTE_STYLE = /<style\b[^<>]*\sclass\s*=\s*["']note["']/

/** A kit whose engine notes what a text cites, and answers with what was written for that before. */
const notingKit = (kit: CitationKit, noted: CitingRequest[], written?: CitingResult): CitationKit => ({
  ...kit,
  CitationEngine: class implements CitationFormatter {
    readonly isNote: boolean
    readonly #citations: Citation[] = []

    constructor(...engine: CitingRequest['engine']) {
      this.isNote = NOTE_STYLE.test(engine[0])
      noted.push({ engine, citations: this.#citations })
    }

    cite(...citation: Citation) {
      const label = written?.labels[this.#citations.length] ?? ''
      this.#citations.push(citation)
      return { label, onUpdate() {} }
    }

    bibliography() {
      return written?.bibliography ?? []
    }
  },
})

/**
 * Writes a text's citations beside the page, which a style from somewhere could else freeze: 1 kB of macros that name each
 * other is enough. The text is read once to learn what it cites. The kit that comes back knows the citations when it is read
 * again. There is none when the style takes too long, or fails.
 */
export async function citeInWorker(
  kit: CitationKit,
  read: (kit: CitationKit) => unknown,
): Promise<CitationKit | undefined> {
  const noted: CitingRequest[] = []
  read(notingKit(kit, noted))
  const [request] = noted
  if (!request) return kit
  try {
    const written = await queue.ask(
      () => request,
      () => {},
    )
    return notingKit(kit, [], written)
  } catch {
    // Then the text says that its style can't be used.
    return undefined
  }
}
