// Drawings for paper take time, so all are asked for before the page is written.
import { withinTime } from '@quendal/kit/within-time'
import { visitPrintBlocks } from './converter/convert'
import type { SkinName } from './converter/skins'
import { type PrepareBlock, type PrintBlockRequest, type PrintForm, printBlockKey } from './print-form'

/** A block that hasn't answered by then is printed as a notice. */
const LONGEST_WAIT_MS = 30_000

/** All blocks for which a conversion asks, each once. */
export function listPrintBlocks(markdown: string, skin: SkinName = 'article'): PrintBlockRequest[] {
  const requests = new Map<string, PrintBlockRequest>()
  visitPrintBlocks(markdown, skin, (request) => {
    requests.set(printBlockKey(request), request)
    return undefined
  })
  return [...requests.values()]
}

const timers = {
  after(ms: number, run: () => void) {
    const timer = setTimeout(run, ms)
    return () => clearTimeout(timer)
  },
}

async function prepare(request: PrintBlockRequest, renderBlock: PrepareBlock): Promise<PrintForm | null | undefined> {
  const name = request.type || 'block'
  try {
    return await withinTime(timers, LONGEST_WAIT_MS, `The ${name}`, async () => renderBlock(request))
  } catch (error) {
    console.error("[@quendal/print] a block's print form failed", error)
    return { notice: `This ${name} could not be prepared for print.` }
  }
}

/** The forms of all blocks, by their keys. They are made side by side. */
export async function resolvePrintBlocks(
  markdown: string,
  skin: SkinName,
  renderBlock: PrepareBlock,
): Promise<Map<string, PrintForm>> {
  const prepared = await Promise.all(
    listPrintBlocks(markdown, skin).map(
      async (request) => [printBlockKey(request), await prepare(request, renderBlock)] as const,
    ),
  )
  return new Map(prepared.flatMap(([key, form]) => (form ? [[key, form]] : [])))
}
