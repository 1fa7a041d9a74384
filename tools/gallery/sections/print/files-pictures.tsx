/*
 * Turns a live card into canvases, a clipboard image and a PDF. The card combines an SVG chart,
 * rendered Markdown with a formula, an input and a turned element, each drawn in a different way
 * by the browser. The handlers get the card through a ref and load the capture engine on a press.
 * Canvases land in a second ref below the buttons, while PDFs are downloaded. The long answer is
 * made into a PDF from its Markdown, without the card.
 */
import { Button } from '@quendal/design-system/control-button'
import { downloadFile } from '@quendal/kit/download'
import { type CaptureEngine, loadCaptureEngine, markdownToPdfBlob } from '@quendal/print/capture'
import ChatMarkdown from '@quendal/rich-content/chat-markdown/chat-markdown'
import { useRef } from 'react'
import { Example } from '../../example'
import { ANSWER } from './markdown-answer'

export const title = 'Print and transfer: pictures and PDFs'

/**
 * A bar is twice its value high and stands on the line y = 55, so 27 reaches from 1 to 55 in a box
 * 60 high; anything above 27.5 would be cut off. The fifth bar ends at 162 + 28 = 190 of 200,
 * which leaves no room for a sixth. The values are also React keys and must differ.
 */
const MONTHS = [4, 19, 27, 22, 9]

/**
 * The backslashes are doubled because this is a template literal: the Markdown receives a single
 * one before sqrt, frac and the other commands.
 */
const FORMULA = `The ice grows with the root of time:

$$
h = \\sqrt{\\frac{2 k \\, \\Delta T}{\\rho L} \\, t}
$$

| Month | Ice |
|---|--:|
| January | 19 cm |
| February | 27 cm |`

/** A card that turns around, as flashcards do. */
function TurnedCard() {
  // Both faces lie on the same spot and hide their reverse side. The wrapper is turned by 180
  // degrees, so the front faces away, while the back adds 180 of its own, makes 360 and faces the
  // reader.
  const face = 'absolute inset-0 rounded-lg border bg-surface-secondary p-3 backface-hidden overflow-auto'
  return (
    <div className="h-24 perspective-distant">
      <div className="relative size-full transform-3d rotate-y-180 transition-transform">
        <div className={face}>Front: what carries a person?</div>
        <div className={`${face} rotate-y-180`}>
          Back: ice of 10 cm, if it is clear, cold and far from a river’s mouth.
        </div>
      </div>
    </div>
  )
}

export default function Pictures() {
  const card = useRef<HTMLDivElement>(null)
  const shown = useRef<HTMLDivElement>(null)

  // Wraps a piece of work into a click handler. It does nothing while the card is not mounted, and
  // the engine is requested only after that check, so opening the page does not load it.
  const withCard = (work: (engine: CaptureEngine, card: HTMLElement) => Promise<unknown>) => async () => {
    if (card.current) await work(await loadCaptureEngine(), card.current)
  }
  // Shows the canvas at half its pixel width, which fits a pixel ratio of 2: a canvas of 1024
  // pixels is 512 px wide on the page. The new canvas replaces the previous one and is not added
  // below it.
  const show = (canvas: HTMLCanvasElement) => {
    canvas.style.width = `${canvas.width / 2}px`
    shown.current?.replaceChildren(canvas)
  }
  // Takes the name without its ending, so card is saved as card.pdf.
  const save = (name: string, pdf: Blob) => downloadFile(`${name}.pdf`, pdf, 'application/pdf')

  // Copying as an image loads a further engine through the first one, and the result goes to the
  // clipboard without appearing on the page.
  return (
    <>
      <Example title="A card with a chart, a formula and a field" className="items-start">
        <div ref={card} className="flex w-full max-w-lg flex-col gap-3 rounded-lg border bg-surface p-4">
          <h4 className="text-headline">The lake this winter</h4>
          <svg viewBox="0 0 200 60" role="img" aria-label="Ice by month" className="text-primary">
            {MONTHS.map((height, index) => (
              <rect
                key={height}
                x={10 + index * 38}
                y={55 - height * 2}
                width="28"
                height={height * 2}
                fill="currentColor"
              />
            ))}
          </svg>
          <ChatMarkdown>{FORMULA}</ChatMarkdown>
          <input aria-label="Note" defaultValue="Bring a drill" className="rounded-md border px-2 py-1" />
          <TurnedCard />
        </div>
      </Example>
      <Example title="As a picture" note="It looks like the card above; the turned card shows both faces.">
        <Button onClick={withCard(async (engine, element) => show(await engine.captureElement(element)))}>
          Draw it again
        </Button>
        <Button
          onClick={withCard(async (engine, element) => show(await engine.renderElement(element, { pixelRatio: 2 })))}
        >
          Let the browser draw it
        </Button>
        <Button
          onClick={withCard(async (engine, element) => (await engine.loadPdfEngine()).captureToClipboardImage(element))}
        >
          Copy as an image
        </Button>
        <div ref={shown} className="w-full overflow-auto" />
      </Example>
      <Example title="As a PDF">
        <Button onClick={withCard(async (engine, element) => save('card', await engine.captureDocumentPdf(element)))}>
          Save the card
        </Button>
        <Button onClick={async () => save('answer', await markdownToPdfBlob(ANSWER))}>Save a long answer</Button>
      </Example>
    </>
  )
}
