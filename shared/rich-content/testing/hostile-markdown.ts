/** What someone may write who means harm. */
export const HOSTILE_MARKDOWN = `<script>document.title = 'harmed'</script>

<img src="https://tracker.example/pixel.png?who=you" onerror="document.title = 'harmed'">

![A picture that tells](https://tracker.example/pixel.png?who=you)

[Press me](javascript:document.title='harmed') or <a href="javascript:document.title='harmed'">me</a>

<iframe src="https://tracker.example"></iframe> <form action="https://tracker.example"><input name="password"></form>

<div style="position: fixed; inset: 0">All over the page</div>

$$\\href{javascript:document.title='harmed'}{x} \\includegraphics{https://tracker.example/pixel.png}$$

<svg onload="document.title = 'harmed'"><script>document.title = 'harmed'</script></svg>

${'> '.repeat(2000)}deep

${'['.repeat(5000)}
`
