/**
 * Types the call with which an SVG is drawn into a pdfkit document, and the settings that it
 * takes.
 */
declare module 'svg-to-pdfkit' {
  interface Options {
    width?: number
    height?: number
    preserveAspectRatio?: string
    assumePt?: boolean
    precision?: number
    /**
     * Gives the name of the font to use; `PdfWriter` also sets `fauxItalic` on `options`.
     */
    fontCallback?(
      family: string,
      bold: boolean,
      italic: boolean,
      options: { fauxItalic: boolean; fauxBold: boolean },
    ): string
    imageCallback?(address: string): string
    warningCallback?(message: string): void
  }
  export default function SVGtoPDF(
    document: PDFKit.PDFDocument,
    svg: string | SVGElement,
    x: number,
    y: number,
    options?: Options,
  ): void
}
