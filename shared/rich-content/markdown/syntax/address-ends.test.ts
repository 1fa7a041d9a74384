import { readMarkdown } from '@quendal/rich-content/testing/elements'
import type { Nodes } from 'hast'
import { expect, test } from 'vitest'

/** The texts of all links, in their order. */
function linksIn(node: Nodes): string[] {
  if (node.type === 'element' && node.tagName === 'a') {
    return node.children.map((child) => (child.type === 'text' ? child.value : ''))
  }
  return 'children' in node ? node.children.flatMap(linksIn) : []
}

test.for<[text: string, ...links: string[]]>([
  [
    '資料は https://example.jp/glossaryをご覧ください。（参考：https://example.jp/a）',
    'https://example.jp/glossary',
    'https://example.jp/a',
  ],
  ['詳細はhttps://example.jpをご覧ください', 'https://example.jp'],
  ['https://example.jp/にアクセス', 'https://example.jp/'],
  [
    '「https://example.jp/a?q=1」と（www.example.jp）と(https://example.jp/b)を',
    'https://example.jp/a?q=1',
    'www.example.jp',
    'https://example.jp/b',
  ],
  ['**https://example.jp/a**を見て', 'https://example.jp/a'],
  ['请访问https://example.com查看，或www.example.com。', 'https://example.com', 'www.example.com'],
  ['见“https://example.com/a”：说明', 'https://example.com/a'],
  ['https://example.com/a를 보세요', 'https://example.com/a'],
  // These go on in their own script.
  ['https://ja.wikipedia.org/wiki/東京を見る。', 'https://ja.wikipedia.org/wiki/東京を見る'],
  ['https://ja.wikipedia.org/wiki/ひらがな', 'https://ja.wikipedia.org/wiki/ひらがな'],
  ['https://ja.wikipedia.org/wiki/東京_(曖昧さ回避)', 'https://ja.wikipedia.org/wiki/東京_(曖昧さ回避)'],
  ['https://ja.wikipedia.org/wiki/Tシャツ', 'https://ja.wikipedia.org/wiki/Tシャツ'],
  ['https://zh.wikipedia.org/wiki/C语言', 'https://zh.wikipedia.org/wiki/C语言'],
  ['https://zh.wikipedia.org/wiki/复仇者联盟：终局之战', 'https://zh.wikipedia.org/wiki/复仇者联盟：终局之战'],
  ['https://日本語.jp/案内?q=東京', 'https://日本語.jp/案内?q=東京'],
  ['https://www.abc商店.com/', 'https://www.abc商店.com/'],
  ['https://はじめよう.みんな', 'https://はじめよう.みんな'],
  ['https://fr.wikipedia.org/wiki/Élysée', 'https://fr.wikipedia.org/wiki/Élysée'],
])('%j leads to %j', ([text, ...links]) => {
  expect(linksIn(readMarkdown(text))).toEqual(links)
})
