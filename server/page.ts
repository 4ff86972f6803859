/*
 * Builds a complete HTML document with its own inline style, so that a service can answer with it
 * without loading any other asset. The title appears both in the head and as the heading.
 */
import { html } from 'hono/html'

/**
 * Content has to be built with html as well: that marks it as markup, while a plain string would
 * be escaped.
 */
type Content = ReturnType<typeof html>

/** A plain page of a service outside the app. Values in the template are text, never markup. */
export const page = (title: string, content: Content) =>
  html`<!doctype html>
    <html lang="vi">
      <meta charset="utf-8" />
      <meta name="viewport" content="width=device-width" />
      <title>${title}</title>
      <style>
        body {
          margin: 0;
          padding: 24px;
          background: #eef1f3;
          color: #14212b;
          font: 16px/1.5 sans-serif;
        }
        main {
          max-width: 640px;
          margin: auto;
          padding: 24px;
          background: #fff;
          border-radius: 8px;
          box-shadow: 0 1px 4px #0003;
        }
        img {
          max-width: 100%;
        }
        dt {
          color: #5a6b78;
        }
        dd {
          margin: 0 0 12px;
          font-weight: 600;
          overflow-wrap: anywhere;
        }
      </style>
      <main>
        <h1>${title}</h1>
        ${content}
      </main>
    </html>`
