import { Link } from '@quendal/site'

export default function Makers() {
  return (
    <article className="fair">
      <h1>Makers at the fair</h1>
      <p>Isola Verde brings oil from Trieste, Fjord Foods smoked trout from Bergen, and de Vries their oldest Gouda.</p>
      <p>
        <Link href="/autumn">Back to the fair</Link>
      </p>
    </article>
  )
}
