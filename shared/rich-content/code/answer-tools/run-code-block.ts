/*
 * Runs a code block in the chat's sandbox or, where there is none, on this computer, and reports
 * the stages through the block's onRunResult. sandboxFor answers in three ways: an id is used,
 * null goes straight on to the local door, and undefined means that the sandbox must be asked for
 * first. An error from the sandbox or its lookup ends the run; it isn't tried again locally.
 */
import { type CodeBlockEntry, type CodeRunStatus, codeBlockOf } from './code-block-entry'
import { readCodeBlockDoors, runnerCommand, sandboxFor } from './doors'
import type { RichDocumentActionContext } from './registry'

const HERE = 'on this computer'

function failureWords(failure: unknown, otherwise: string): string {
  const words = failure instanceof Error ? failure.message : failure
  // A blank message counts as none, so new Error(' ') gives the fallback.
  return typeof words === 'string' && words.trim() ? words : otherwise
}

/** Runs the code where it can run, and reports how it goes. */
export async function runCodeBlock(context: RichDocumentActionContext): Promise<void> {
  const block = codeBlockOf(context)
  const report = block?.onRunResult
  if (!block || !report) return
  const { runInSandbox, sandboxAtPress, runLocally, noSandboxLine } = readCodeBlockDoors()

  let sandboxId = sandboxFor(block, context)
  if (sandboxId === undefined && runInSandbox) {
    // Reported before the lookup, so that the press shows while the sandbox is still being found.
    report({ status: 'running' })
    try {
      sandboxId = await sandboxAtPress?.(block)
    } catch (failure) {
      return report({ status: 'error', message: failureWords(failure, "Couldn't read where this chat runs") })
    }
  }
  if (sandboxId && runInSandbox) {
    report({ status: 'running' })
    try {
      const result = await runInSandbox({ sandboxId, language: block.language, code: block.code })
      // An empty answer closes the output instead of showing a result.
      return report(result ? { status: 'done', result } : null)
    } catch (failure) {
      return report({ status: 'error', message: failureWords(failure, 'The Cloud Computer did not run the code') })
    }
  }
  if (runLocally) return runHere(block, runLocally, report)
  report({ status: 'error', message: noSandboxLine ?? "This chat has no Cloud Computer, so the code can't run here." })
}

async function runHere(
  { language, code }: CodeBlockEntry,
  runLocally: NonNullable<ReturnType<typeof readCodeBlockDoors>['runLocally']>,
  report: (status: CodeRunStatus) => void,
): Promise<void> {
  const command = runnerCommand(language)
  // Checked before running is reported, so ruby goes straight to the error and runLocally isn't
  // called.
  if (!command) {
    const what = language.trim() ? `${language.trim()} code` : 'code without a language'
    const message = `Orvek can't run ${what} ${HERE}. It runs Python, JavaScript and shell code.`
    return report({ status: 'error', message, place: HERE })
  }
  report({ status: 'running', place: HERE })
  try {
    report({ status: 'done', result: await runLocally({ language, command, code }), place: HERE })
  } catch (failure) {
    report({ status: 'error', message: failureWords(failure, 'This computer did not run the code'), place: HERE })
  }
}
