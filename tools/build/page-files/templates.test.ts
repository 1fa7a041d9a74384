import { readFileSync } from 'node:fs'
import { fileURLToPath, pathToFileURL } from 'node:url'
import { interpretStoredPage, type StoredPageNode } from '@quendal/code-runtime/stored-page'
import { temporaryFolder } from '@quendal/testing/temporary-folder'
import { expect, test } from 'vitest'
import { readPageTree, unknownPageParts } from '../../../renderer/built/site-chrome/page-tree'
import { PAGE_KEYS_BY_PATH } from '../../../renderer/built/site-model/page-keys'
import { SCREEN_KEYS } from '../../../renderer/built/site-model/screens'
import { createTemplateLoader } from '../../../renderer/built/templates'
import { pretendSite } from '../../../renderer/built/templates/testing/pretend-site'
import { writeTemplates } from './templates'

const tagsIn = (nodes: readonly StoredPageNode[]): string[] =>
  nodes.flatMap((node) =>
    node.t === 'text' || node.t === 'stand' ? node.t : [node.t === 'el' ? node.tag : node.name, ...tagsIn(node.kids)],
  )

test('every standard page draws without a fault, for a company with everything and for one with nothing', async () => {
  const folder = temporaryFolder()
  writeTemplates(folder)
  const read = async (address: string) => new Response(readFileSync(fileURLToPath(address)))
  const loader = createTemplateLoader(`${pathToFileURL(folder).href}/`, read)
  const keys = await loader.keys()
  expect(keys).toEqual(
    expect.arrayContaining(['header', 'footer', ...SCREEN_KEYS, ...Object.values(PAGE_KEYS_BY_PATH)]),
  )
  expect(keys.length).toBe(37)

  for (const key of keys) {
    const tree = readPageTree((await loader.row(key)).compiled)
    if (!tree) throw new Error(`${key} is no page tree.`)
    expect([key, ...unknownPageParts(tree)]).toEqual([key])
    for (const isEmpty of [false, true]) {
      const faults: string[] = []
      const nodes = interpretStoredPage(tree, pretendSite('/resources', isEmpty), {
        onError: (line) => faults.push(line),
      })
      expect([key, ...faults]).toEqual([key])
      const title = ['header', 'footer'].includes(key) ? key : 'h1'
      expect([key, ...tagsIn(nodes).filter((tag) => tag === title)]).toEqual([key, title])
    }
  }
})
