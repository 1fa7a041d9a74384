/** As `HOSTILE_RUNS`, for the readers of kinds. */
// biome-ignore format: a list of runs reads better in rows
export const KIND_RUNS = [
  'kind', '__kind', '_\u200b', '\ufeff', '"__kind":', '{"__kind":', '{"__kind":"a",', '{"__kind":"a",,', '{"__kind":"a","b":[',
  '{"__kind":"a"}', '[{"__kind":"a"},', '{"__kind":null} ', '{"__kind":"a"}`', '`{"__kind":"a` ', '{"\\_\\_kind":"a","b":',
  "{'__kind': 'a', ", '{__kind:"a",', '\\"__kind\\":', '&quot;__kind&quot;:', '“__kind”:', '&#0', '{ ', ', ', '[[', '{"a',
  '{"a":{"b":[', '{"a":"b', '{"a":1} "__kind":"b"', '/*', '//\n', '<a b="c" ', "<a '", '<!--{"__kind":"a"}-->',
  '<!--{"__kind":"a",', '---\n{"__kind":"a"}\n', '1,', '{"a":1},', '{"__kind":"task","title":"a"},',
]
