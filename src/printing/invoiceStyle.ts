import { html } from './markup';

/** How the A4 page looks. */
export const STYLE = html`
@page { size: A4; margin: 12mm; }
body { margin: 0; }
h1, h2, p { margin: 0; }
h1, h2, th { font-family: Georgia, Times, 'Times New Roman', serif; }
p, td, span { font-family: Arial, 'Helvetica Neue', Helvetica, sans-serif; }
table { width: 100%; border-collapse: collapse; }
td, th { padding: 0; font-size: 11px; line-height: 14px; text-align: left; }
hr { margin: 0; border: 0; border-top: 1px solid #bbb; }
.right, .document { text-align: right; }
.document { width: 28%; }
.header { border: 1px solid #bbb; border-collapse: separate; padding: 4px; }
.header td { vertical-align: top; }
.header td:first-child { width: 120px; }
.header img { max-width: 120px; }
.header .company { text-align: center; padding: 0 8px; }
.company h1 { font-size: 12px; color: #0079BF; }
.legend { margin-top: 10px; font-size: 13px; font-style: italic; font-weight: bold; color: #0079BF; }
.document h2 { font-size: 12px; }
.number { font-size: 12px; font-weight: bold; color: #E11922; }
.customer { margin: 12px 0; padding-bottom: 4px; border-bottom: 1px solid #bbb; font-size: 12px; color: #5D6975; }
.customer h2 { font-size: 14px; color: #000; }
.items { min-height: 226px; }
.items td { color: #555; }
.items td, .items th { max-width: 100px; overflow-wrap: anywhere; }
.items .name { max-width: 330px; }
.items .add-on { max-width: none; padding-left: 10px; }
.items tr { break-inside: avoid; }
.shaded { background: #F5F5F5; -webkit-print-color-adjust: exact; print-color-adjust: exact; }
.end { display: flex; align-items: center; justify-content: space-between; margin: 8px 0; font-size: 12px; }
.end hr { width: 40%; border-top: 1px dashed #888; }
.totals { border-top: 1px solid #bbb; break-inside: avoid; }
.sign { width: 40%; vertical-align: bottom; text-align: center; font-size: 12px; font-weight: bold; }
.sign hr { margin: 33px 12px 0; border-color: #000; }
.sums { width: 30%; vertical-align: top; padding: 4px; }
.sums + .sums { border-left: 1px solid #bbb; }
.sums th, .sums td { font-size: 12px; line-height: 16px; text-align: right; color: #555; }
.foot { margin-top: 8px; break-inside: avoid; }
.terms { width: 70%; padding-right: 12px; vertical-align: top; }
.terms p { font-size: 10px; line-height: 13px; }
.box { width: 30%; vertical-align: top; border: 1px solid #bbb; padding: 4px; }
.box th, .box td { font-size: 12px; line-height: 18px; text-align: right; font-weight: normal; color: #444; }
.sums td, .box th, .box td { white-space: nowrap; }
.sums td, .box td { padding-left: 8px; }
.box .grand th, .box .grand td { font-weight: bold; color: #E11922; }
.box .owed th, .box .owed td { font-weight: bold; }
`;
