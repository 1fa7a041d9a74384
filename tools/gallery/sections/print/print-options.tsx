/*
 * Tries the way from a button to a printed page with printers of different kinds. Each PrintButton
 * hands its printer and data to usePrintTrigger, whose open state drives the options dialog beside
 * the button. The printers cover a full deck and an empty one, a letter with settings, one with
 * nothing to set, and one that fails.
 */
import { Button } from '@quendal/design-system/control-button'
import { PrinterGlyph } from '@quendal/icons/glyphs'
import { flashcardsPrinter } from '@quendal/print/flashcards'
import { type Printer, PrintOptionsDialog, usePrintTrigger } from '@quendal/print/options'
import { openPrintWindow, printPageHtml } from '@quendal/print/page'
import { Example } from '../../example'

export const title = 'Print and transfer: options and flashcards'

/**
 * The cards name their two sides in three ways: front and back, question and answer, term and
 * definition. They also vary what a side holds: a formula, a list, a picture, and a text repeated
 * 12 times to make it long.
 */
const DECK = {
  title: 'Harbour words',
  cards: [
    { front: 'Bollard', back: 'A post on a quay, to which ships are tied.' },
    { question: 'What does $F = \\rho g V$ say?', answer: 'What a ship displaces carries it.' },
    { term: 'Ballast', definition: '- Water\n- Sand\n- Stones' },
    { front: 'Draught', back: 'How deep a ship lies in the water. '.repeat(12) },
    {
      front: 'Lighthouse',
      back: 'A tower with a light.',
      frontImageUrl: 'https://example.com/lighthouse.png',
      frontImageAlt: 'A lighthouse',
    },
    { front: 'Windward', back: 'Where the wind comes from.' },
    { front: 'A very long question about the freight of a ship that nobody can answer at once', back: 'Forty crates' },
  ],
}

/**
 * The words go into the paragraph as they are, so they must already be valid HTML: a "<" in them
 * would be read as markup.
 */
const page = (words: string) => printPageHtml(`<p>${words}</p>`, 'A letter')

const LETTER: Printer = {
  label: 'Print letter',
  variants: [],
  settings: [
    { type: 'number', id: 'copies', label: 'Copies', description: 'At least 10', defaultValue: 10, min: 10, max: 99 },
    {
      type: 'select',
      id: 'ink',
      label: 'Ink',
      defaultValue: 'blue',
      options: [
        { value: 'blue', label: 'Blue' },
        { value: 'black', label: 'Black' },
      ],
    },
  ],
  // Writes the received settings as JSON into the letter, so the paper itself shows which values
  // came out of the dialog. Data and variant are not used.
  print: (_data, _variant, settings) => openPrintWindow(page(JSON.stringify(settings)), 'letter'),
}

const PLAIN: Printer = { label: 'Print', variants: [], print: () => openPrintWindow(page('At once.'), 'at-once') }

/**
 * Takes the label and the settings from LETTER and replaces print alone, so a change to LETTER's
 * settings shows here too.
 */
const FAILING: Printer = {
  ...LETTER,
  // Being async, it gives back a rejected promise and does not throw during the call.
  async print() {
    throw new Error('The printer is on strike.')
  },
}

/**
 * The hook and the dialog must get the same printer and data. The open state belongs to the hook,
 * and the dialog reports its changes back through setOpen.
 */
function PrintButton({ printer, words, data }: { printer: Printer; words: string; data?: unknown }) {
  const { open, setOpen, triggerPrint } = usePrintTrigger(printer, data)
  return (
    <>
      <Button icon={<PrinterGlyph />} onClick={triggerPrint}>
        {words}
      </Button>
      <PrintOptionsDialog printer={printer} data={data} open={open} onOpenChange={setOpen} />
    </>
  )
}

export default function PrintOptionsSection() {
  return (
    <Example
      title="From a button to paper"
      note="By keyboard alone: choose a format, change a setting, print, and come back to the button."
    >
      <PrintButton printer={flashcardsPrinter} data={DECK} words="Print flashcards" />
      <PrintButton printer={flashcardsPrinter} data={{ title: 'Empty', cards: [] }} words="Print an empty deck" />
      <PrintButton printer={LETTER} words="Print a letter" />
      <PrintButton printer={PLAIN} words="Print at once" />
      <PrintButton printer={FAILING} words="Fail to print" />
    </Example>
  )
}
