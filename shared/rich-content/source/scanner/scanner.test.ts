/*
 * Pins down how a text is cut when it is whole, how it is cut while it is still arriving, and
 * which offsets the cuts carry. The two tables send their texts through `describeCuts` and compare
 * one readable line for each cut or inline island. Those lines show no offsets, so the last test
 * calls `scanContentSource` and `codePointMap` itself.
 */
import { expect, test } from 'vitest'
import { describeCuts } from '../../testing/describe-cuts'
import { codePointMap, scanContentSource } from './index'

// Each row has a name, a text and the expected lines. A line begins with the island type or
// `prose`, then `…` if the island is incomplete, then its meta in parentheses. `⏎` stands for a
// line feed, and two leading spaces mark an island inside the prose above. Gaps aren't listed, so
// blank lines alone give an empty list. Some rows stand on either side of a limit: three branch
// lines make a tree, two stay prose. Others show what hides a mark: in `\$z$` the backslash makes
// `scanInline` skip two characters, so the first dollar sign is never tried.
test.for<[string, string, string[]]>([
  ['nothing', '', []],
  ['blank lines', '\n \n', []],
  ['blank first', '\n\na\n\n\nb \r\n', ['prose: a', 'prose: b ']],
  ['front matter', '---\na: 1\n\n- b\n...\nc', ['front_matter(format=yaml): ---⏎a: 1⏎⏎- b⏎...', 'prose: c']],
  ['empty front matter', '---\n\n---', ['prose: ---', 'prose: ---']],
  ['a sentence under a rule', '---\nSome words', ['prose: ---⏎Some words']],
  ['toml', '+++\na = 1\n+++', ['front_matter(format=toml): +++⏎a = 1⏎+++']],
  ['leaf', '::toc a\nb', ['directive(name=toc leaf): ::toc a', 'prose: b']],
  ['nested directives', ':::a\n::::b\n::::\n:::\nc', ['directive(name=a): :::a⏎::::b⏎::::⏎:::', 'prose: c']],
  ['unclosed directive', ':::a\n::::b\n::::', ['directive…(name=a): :::a⏎::::b⏎::::']],
  ['a directive in a list item', '- a\n  ::b', ['prose: - a⏎  ::b']],
  [
    'admonition',
    '!!! Note "x"\n    a\n\n    b\n\nc',
    ['directive(name=note syntax=mkdocs): !!! Note "x"⏎    a⏎⏎    b', 'prose: c'],
  ],
  ['callout', '> [!NOTE]- a\n> b\n c', ['callout(name=note fold=closed): > [!NOTE]- a⏎> b', 'prose:  c']],
  ['no callout', '> [!nope] a', ['prose: > [!nope] a']],
  ['quoted json', '> ```json\n> {}\n> ```\na', ['fence(fence=` ticks=3 lang=json): > ```json⏎> {}⏎> ```', 'prose: a']],
  ['quoted json in another quoted fence', '> ```js\n> ```json\n> {}\n> ```', ['prose: > ```js⏎> ```json⏎> {}⏎> ```']],
  [
    'footnote',
    '[^a]: b\nc\n\n    d\n\ne\n[^b]: f\n[^c]: g',
    ['footnote_def(id=a): [^a]: b⏎c⏎⏎    d', 'prose: e⏎[^b]: f⏎[^c]: g'],
  ],
  [
    'fence',
    'a\n```MMD\nb\n```\nc',
    ['prose: a', 'fence(fence=` ticks=3 lang=MMD special=mermaid): ```MMD⏎b⏎```', 'prose: c'],
  ],
  ['jsx', '~~~jsx x\nb\n', ['fence…(fence=~ ticks=3 lang=jsx special=react): ~~~jsx x⏎b⏎']],
  [
    'json fence',
    '```json\n {"orvek_version": 1}\n```',
    ['fence(fence=` ticks=3 lang=json firstKey=orvek_version directive): ```json⏎ {"orvek_version": 1}⏎```'],
  ],
  [
    'broken json fence',
    '```json\n{"__kind": "a", \n',
    ['fence…(fence=` ticks=3 lang=json firstKey=__kind kind=a): ```json⏎{"__kind": "a", ⏎'],
  ],
  [
    'math',
    '$$\nx\n$$\n$$a$$ b',
    ['math_block(delimiter=$$): $$⏎x⏎$$', 'prose: $$a$$ b', '  math_inline(delimiter=$$): $$a$$'],
  ],
  [
    'attribute element',
    '<artifact type="a\nb">\n```\n</artifact> c',
    ['xml_attr(tag=artifact): <artifact type="a⏎b">⏎```⏎</artifact>', 'prose:  c'],
  ],
  ['self closing', '<decision a="b"/>\nc', ['xml_attr(tag=decision selfClosing): <decision a="b"/>', 'prose: c']],
  ['open artifact', '<artifact type="a">\nb', ['xml_attr…(tag=artifact): <artifact type="a">⏎b']],
  [
    'artifact in prose',
    'a <artifact type="b">c\n\nd</artifact> e',
    ['prose: a ', 'xml_attr(tag=artifact): <artifact type="b">c⏎⏎d</artifact>', 'prose:  e'],
  ],
  ['region', '<think>\na\n\nb</think>c', ['xml_region(tag=think): <think>⏎a⏎⏎b</think>', 'prose: c']],
  [
    'orphan',
    '<x></x>\na\n\nb </think> c',
    ['xml_container(tag=x): <x></x>', 'xml_region(tag=think continuation): ⏎a⏎⏎b </think>', 'prose:  c'],
  ],
  ['open thinking in prose', 'a <thinking>b', ['prose: a <thinking>b']],
  ['plain div', '<div>\na\n</div>b', ['xml_container(tag=div): <div>⏎a⏎</div>', 'prose: b']],
  ['rich div', '<div class="a">\nb\n</div>', ['html_block(tag=div): <div class="a">⏎b⏎</div>']],
  ['div with tags', '<section>\n<p>a</p>\n</section>', ['html_block(tag=section): <section>⏎<p>a</p>⏎</section>']],
  ['unclosed div', '<div>\na\n\nb', ['prose: <div>⏎a', '  xml_tag(tag=div): <div>', 'prose: b']],
  [
    'document',
    '<!DOCTYPE html>\n<HTML lang="a">\n\n</HTML>\nb',
    ['html_block(tag=HTML): <!DOCTYPE html>⏎<HTML lang="a">⏎⏎</HTML>', 'prose: b'],
  ],
  ['svg', '<svg>\n\na', ['html_block…(tag=svg): <svg>⏎⏎a']],
  ['unknown', '<note>\na\n\n<note/>\n</note>', ['xml_container(tag=note): <note>⏎a⏎⏎<note/>⏎</note>']],
  ['unclosed unknown', '<note>\na', ['xml_container…(tag=note): <note>⏎a']],
  ['unclosed with text', '<note> a\nb', ['prose: <note> a⏎b', '  xml_tag(tag=note): <note>']],
  ['unfinished', '<note a="b>"\nc', ['xml_container…: <note a="b>"⏎c']],
  [
    'span alone',
    '<span>\na\n\nb\n<span>\nc\n<p>\nd',
    ['html_block(tag=span): <span>⏎a', 'prose: b⏎<span>⏎c', '  html_tag(tag=span): <span>', 'html_block(tag=p): <p>⏎d'],
  ],
  ['pre', '<pre>\na\n\n</PRE >b', ['html_block(tag=pre): <pre>⏎a⏎⏎</PRE >', 'prose: b']],
  ['comment', '<!-- a\n\nb --> c', ['html_comment: <!-- a⏎⏎b -->', 'prose:  c']],
  [
    'anchor',
    '<!--@a:b-->\n<!--@a:c--> d',
    ['anchor(id=b): <!--@a:b-->', 'prose: <!--@a:c--> d', '  anchor(id=c): <!--@a:c-->'],
  ],
  ['open comment in prose', 'a <!-- b\n\nc', ['prose: a ', 'html_comment…: <!-- b⏎⏎c']],
  [
    'json',
    '{"a":\n{"__kind": "b"}}\n{"__kind": "directive_v1"}\nc',
    [
      'json(firstKey=a): {"a":⏎{"__kind": "b"}}',
      'json(firstKey=__kind kind=directive_v1 directive): {"__kind": "directive_v1"}',
      'prose: c',
    ],
  ],
  ['json with text behind', '{"a": 1} b', ['prose: {"a": 1} b']],
  ['open kind', '{"__kind": "a", "b": [\n\nc', ['json…(firstKey=__kind kind=a): {"__kind": "a", "b": [⏎⏎c']],
  ['open other json', '{"a": [\n\nb', ['prose: {"a": [', 'prose: b']],
  ['tree', 'a\n# b\nc\nd\n├ e\n\n└ f\n`-- g\nh', ['prose: a⏎# b', 'tree: c⏎d⏎├ e⏎⏎└ f⏎`-- g', 'prose: h']],
  ['two tree lines', '├ a\n└ b', ['prose: ├ a⏎└ b']],
  ['tree root at paragraph start', 'x $a$\n+-- a\n+-- b\n+-- c', ['tree: x $a$⏎+-- a⏎+-- b⏎+-- c']],
  [
    'inline math',
    'a \\(x\\) \\[y_1\\] a\\[i\\] \\[b\\] $$x$$ $y$ \\$z$',
    [
      'prose: a \\(x\\) \\[y_1\\] a\\[i\\] \\[b\\] $$x$$ $y$ \\$z$',
      '  math_inline(delimiter=\\(): \\(x\\)',
      '  math_inline(delimiter=\\[): \\[y_1\\]',
      '  math_inline(delimiter=$$): $$x$$',
      '  math_inline(delimiter=$): $y$',
    ],
  ],
  ['prices', 'from $5 to $6', ['prose: from $5 to $6']],
  [
    'variables',
    '{{a.b}} {{ c }} {{! {{d}} }} {{e\n}}',
    [
      'prose: {{a.b}} {{ c }} {{! {{d}} }} {{e⏎}}',
      '  variable(name=a.b): {{a.b}}',
      '  variable(template): {{ c }}',
      '  variable(name=d): {{d}}',
    ],
  ],
  [
    'kind in a sentence',
    'a {"b": {"__kind": "c"}} {"__kind": " "} d',
    ['prose: a {"b": {"__kind": "c"}} {"__kind": " "} d', '  kind_json(firstKey=__kind kind=c): {"__kind": "c"}'],
  ],
  [
    'links',
    '[[a\\|b]] [[ ]] [[a[b]] ![[c|d]] [Video URL: x] !a',
    [
      'prose: [[a\\|b]] [[ ]] [[a[b]] ![[c|d]] [Video URL: x] !a',
      '  wikilink(target=a): [[a\\|b]]',
      '  wikilink(target=c embed): ![[c|d]]',
      '  media_ref(media=video): [Video URL: x]',
    ],
  ],
  [
    'citation',
    'a<orvekcite n="12" /> <orvekcite n="a"/>',
    [
      'prose: a<orvekcite n="12" /> <orvekcite n="a"/>',
      '  cite(n=12): <orvekcite n="12" />',
      '  xml_tag(tag=orvekcite): <orvekcite n="a"/>',
    ],
  ],
  ['citation across paragraphs', 'a <orvekcite\n\nn="1"/>', ['prose: a <orvekcite', 'prose: n="1"/>']],
  [
    'tags',
    '<b>a</b> <Foo x="1"/> <decision a="b"/> <decision a="b">c</decision> </decision>',
    [
      'prose: <b>a</b> <Foo x="1"/> <decision a="b"/> <decision a="b">c</decision> </decision>',
      '  html_tag(tag=b): <b>',
      '  html_tag(tag=b): </b>',
      '  xml_tag(tag=Foo): <Foo x="1"/>',
      '  xml_inline(tag=decision selfClosing): <decision a="b"/>',
      '  xml_inline(tag=decision): <decision a="b">c</decision>',
      '  xml_tag(tag=decision): </decision>',
    ],
  ],
  [
    'code hides',
    '`$x$` ``{{a}}` $y$',
    ['prose: `$x$` ``{{a}}` $y$', '  variable(name=a): {{a}}', '  math_inline(delimiter=$): $y$'],
  ],
  ['emoji', '😀\n```\n```', ['prose: 😀', 'fence(fence=` ticks=3 lang=): ```⏎```']],
])('%s', ([, text, cuts]) => {
  // Without options the text counts as finished, so an opener that lacks its end is judged by what
  // is there: `a <thinking>b` stays prose, while an unclosed fence is still a fence, only marked
  // as incomplete.
  expect(describeCuts(text)).toEqual(cuts)
})

// An island is listed here only if the next characters can't undo it. `a {{b}}` with a line end
// shows no variable, because tree lines could follow and take that line as their root: the hold
// falls to offset 0, and the variable ends at 7. A heading can't be such a root, so `# a {{b}}`
// keeps its variable. A fence whose closing line is still being written stays incomplete, as more
// characters on that line could make it ordinary content.
test.for<[string, string, string[]]>([
  ['front matter', '---\n', ['front_matter…(format=yaml): ---⏎']],
  ['a footnote', '[^a]: b\n', ['footnote_def…(id=a): [^a]: b⏎']],
  ['half a line end in a fence', '```\n\r', ['fence…(fence=` ticks=3 lang=): ```⏎␍']],
  ['the end of a fence', '```\na\n```', ['fence…(fence=` ticks=3 lang=): ```⏎a⏎```']],
  [
    'display math',
    'a $x$\n\n$$\nb {{c}}\n\n{{d}}',
    ['prose: a $x$', '  math_inline(delimiter=$): $x$', 'prose: $$⏎b {{c}}⏎⏎{{d}}'],
  ],
  ['thinking', 'a <thinking>b\n\n', ['prose: a ', 'xml_region…(tag=thinking): <thinking>b⏎⏎']],
  ['inline code', '{{a}} `b {{c}}', ['prose: {{a}} `b {{c}}']],
  [
    'a backtick above a blank line',
    '{{a}} `b {{c}}\n\n',
    ['prose: {{a}} `b {{c}}', '  variable(name=a): {{a}}', '  variable(name=c): {{c}}'],
  ],
  ['the last paragraph', 'a {{b}}\n', ['prose: a {{b}}']],
  ['a heading', '# a {{b}}\n', ['prose: # a {{b}}', '  variable(name=b): {{b}}']],
])('still arriving: %s', ([, text, cuts]) => {
  // With `streaming` the cuts also pass through `holdUndecided`. In the row on display math the
  // open `$$` stands at offset 7: `$x$` ends at 5 and is kept, while everything from 7 on is one
  // prose cut, blank line included, without `{{c}}` and `{{d}}`.
  expect(describeCuts(text, { streaming: true })).toEqual(cuts)
})

test('cuts tell their places in code points too', () => {
  // Two emoji take two UTF-16 units each, and the lone high surrogate at offset 10 counts as one
  // code point of its own. So the text has 13 units but 11 code points, and the two counts drift
  // apart by one at each emoji.
  const text = '😀\n\n$x$ 😀\ud83d b'
  const [emoji, gap, prose] = scanContentSource(text)
  // The defaults turn a missing cut or inline island into four zeros, so the comparison below
  // fails with a readable difference instead of a thrown error.
  const placesOf = ({ start = 0, end = 0, startCp = 0, endCp = 0 } = {}) => [start, end, startCp, endCp]
  // The last row is the island `$x$`. Its places count from the beginning of the whole text, not
  // of the prose that holds it, which is why it starts at 4 and 3 just as the prose does.
  expect([emoji, gap, prose, prose?.inlines[0]].map(placesOf)).toEqual([
    [0, 2, 0, 1],
    [2, 4, 1, 3],
    [4, 13, 3, 11],
    [4, 7, 3, 6],
  ])
  const { toCodePoint, toUtf16, lengthCp } = codePointMap(text)
  // Offsets 1 and 9 fall between the halves of an emoji and give the code point behind it, the
  // same as offsets 2 and 10. The end of the text, 13, can be asked for too.
  expect([0, 1, 2, 9, 10, 13].map(toCodePoint)).toEqual([0, 1, 1, 8, 8, 11])
  // The way back lands on the beginning of a code point, never inside a pair: 1 gives 2, behind
  // the first emoji, and 8 gives 10, where the lone surrogate stands.
  expect([0, 1, 7, 8, 11].map(toUtf16)).toEqual([0, 2, 8, 10, 13])
  expect(lengthCp).toBe(11)
})
