// The only file that loads the PDF library. `vite.config.ts` copies its fonts and decoders beside the page.
import { getDocument, PDFWorker } from 'pdfjs-dist'
import LibraryWorker from 'pdfjs-dist/build/pdf.worker.mjs?worker'
import type { PdfLoadingTask } from './pdf-renderer'

const assetsAt = (folder: string) => new URL(`pdf/${folder}/`, document.baseURI).href

/** Takes the bytes over. Each document gets a worker of its own, so that closing it frees all that it used. */
export function openPdf(data: Uint8Array): PdfLoadingTask {
  const port = new LibraryWorker()
  const worker = PDFWorker.create({ port })
  // The library would wait for a dead worker forever.
  const workerFailed = new Promise<never>((_, reject) => {
    port.addEventListener('error', () => reject(new Error('The PDF worker failed')))
  })
  const task = getDocument({
    data,
    worker,
    cMapUrl: assetsAt('cmaps'),
    standardFontDataUrl: assetsAt('standard_fonts'),
    // The content policy allows no WebAssembly. This folder also holds the decoders for scans as plain scripts.
    wasmUrl: assetsAt('wasm'),
    useWasm: false,
    // Left to itself, the library would decide by the page's scheme.
    useWorkerFetch: true,
  })
  return {
    promise: Promise.race([task.promise, workerFailed]),
    async destroy() {
      try {
        await Promise.race([task.destroy(), workerFailed])
      } finally {
        worker.destroy()
        port.terminate()
      }
    },
  }
}
