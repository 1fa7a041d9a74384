import { HOSTILE_MARKDOWN } from '@quendal/rich-content/testing/hostile-markdown'

const FORMULA = '$x = "1" onerror=alert(1)$'

/** Each tries to get something past the cleaner, mostly a formula whose quotes would end an attribute. */
export const HOSTILE_ANSWERS = [
  `![${FORMULA} <img src=x onerror=alert(1)//](a.png)`,
  `![a](${FORMULA})`,
  `[a](https://b.example/$x^2$"onclick=alert(1))`,
  `<img alt="${FORMULA.replaceAll('"', "'")}" src=a.png>`,
  `<img alt='${FORMULA}' src=a.png>`,
  `<a title=${FORMULA} href=b>c</a>`,
  `<math><mi data-${FORMULA}="1" dir='${FORMULA}'>${FORMULA}</mi></math>`,
  `<artifact type='${FORMULA}' title='${FORMULA}'>a</artifact>`,
  `\`\`\`${FORMULA.replaceAll(' ', '')}\na\n\`\`\``,
  '![`" onerror=alert(1) x="`](a.png) [a](b`" onclick=alert(1) x="`)',
  '<scr<script></script>ipt>alert(1)</script> <style><img title="</style><img src=x onerror=alert(1)>">',
  '<a href="java&#115;cript&colon;alert(1)">a</a> [b](JaVa\tscript:alert(1)) [c](data:text/html,x)',
  '<math><mtext><table><mglyph><style><img title="</style><img src onerror=alert(1)>">',
  '[^a]\n\n[^a]: ![$"onerror=alert(1)$](b) <img src=x onerror=alert(1)>',
  HOSTILE_MARKDOWN,
]
