// Programs that take too long for every test run. The benchmark installs them.
import { execFile } from 'node:child_process'
import { readFile } from 'node:fs/promises'
import { join } from 'node:path'
import { promisify } from 'node:util'
import { readPdf, withFile } from './judges'

const run = promisify(execFile)

/** How many errors and warnings the reference checker of books finds. */
export const bookFaults = (bytes: Uint8Array): Promise<number> =>
  withFile('book.epub', bytes, async (path) => {
    // Not every machine starts a Java archive by its name.
    const check = run('java', ['-jar', '/usr/bin/epubcheck', '--failonwarnings', path])
    const report = await check.catch((error: { stdout: string; stderr: string }) => error)
    const counts = /(\d+) fatals \/ (\d+) errors \/ (\d+) warnings/.exec(report.stdout + report.stderr)
    if (!counts) throw new Error('The checker said nothing about the book.')
    return counts.slice(1).reduce((sum, count) => sum + Number(count), 0)
  })

/** The words of a Word file as another program prints it. */
export const printedByOffice = (bytes: Uint8Array): Promise<string> =>
  withFile('document.docx', bytes, async (path, folder) => {
    // It ends well also when it can't open a file. Then there is no PDF to read.
    const home = `-env:UserInstallation=file://${folder}/office`
    await run('soffice', [home, '--headless', '--convert-to', 'pdf', '--outdir', folder, path])
    return (await readPdf(await readFile(join(folder, 'document.pdf')))).text
  })
