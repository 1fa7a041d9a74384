/*
 * Shows a math problem within an answer, with a menu to download, import, print and open it in the
 * canvas. One record is in force, either the written one or a later import. The view is drawn from
 * its mended form, while the canvas, the file and the printer are given the record itself. An
 * import lives in this component's state only and leaves the written record as it was.
 */
import { PrinterGlyph } from '@quendal/icons/glyphs'
import { PrintOptionsDialog, usePrintTrigger } from '@quendal/print/options'
import { BlockControlsSlot } from '@quendal/rich-content/artifacts/fields/controls-slot'
import type { BlockControlsModel } from '@quendal/rich-content/artifacts/fields/use-block-controls'
import { useMemo, useState } from 'react'
import { ContentBlockWrapper } from './content-block-wrapper'
import { type MathProblemRecord, mathSubtitle, shownMathProblem } from './math-problem-data'
import { exportMathProblemJson, importMathProblemFile } from './math-problem-files'
import { MATH_PROBLEM_PRINTER } from './math-problem-printer'
import { MathProblemView } from './math-problem-view'
import { proseWithMath } from './tex-texts'

interface MathProblemBlockProps {
  record: MathProblemRecord
  artifactId?: string
  controls?: BlockControlsModel
}

/** The problem as it was written, or the one that was imported over it since. */
function useImportable(written: MathProblemRecord) {
  const [imported, setImported] = useState<{ over: MathProblemRecord; record: MathProblemRecord; count: number }>()
  // An import counts only for the very record object it was laid over. When another written record
  // arrives, this comparison fails and the new one is shown, without an effect to clear the state.
  const isCurrent = imported?.over === written
  return {
    record: isCurrent ? imported.record : written,
    /** Each import starts at its overview. */
    key: isCurrent ? imported.count : 0,
    // Choosing no file changes nothing, and an unreadable file rejects, which the wrapper's upload
    // action turns into a toast. The count goes on from the import before, so loading the same
    // file twice still gives a new key and a fresh walk.
    async load(): Promise<void> {
      const record = await importMathProblemFile()
      if (record) setImported((before) => ({ over: written, record, count: (before?.count ?? 0) + 1 }))
    },
  }
}

/** A worked problem in an answer. */
export function MathProblemBlock({ record: written, artifactId, controls }: MathProblemBlockProps) {
  const { record, key, load } = useImportable(written)
  const problem = useMemo(() => shownMathProblem(record), [record])
  const print = usePrintTrigger(MATH_PROBLEM_PRINTER, record)
  return (
    <>
      <ContentBlockWrapper
        title={proseWithMath(problem.name) || 'Math problem'}
        subtitle={mathSubtitle(record)}
        canvasType="math_problem"
        canvasData={{ math_problem: record }}
        canvasMetadata={{ title: problem.name, ...(artifactId && { artifactId }) }}
        onDownload={() => exportMathProblemJson(record)}
        onUpload={load}
        customActions={[{ icon: PrinterGlyph, tooltip: 'Print math problem', onClick: print.triggerPrint }]}
        headerContent={<BlockControlsSlot controls={controls} title="Math problem controls" />}
      >
        <MathProblemView key={key} problem={problem} embedded />
      </ContentBlockWrapper>
      <PrintOptionsDialog printer={MATH_PROBLEM_PRINTER} data={record} open={print.open} onOpenChange={print.setOpen} />
    </>
  )
}
