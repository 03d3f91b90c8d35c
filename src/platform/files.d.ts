/** A sound of the app: phones know it by a number, the browser by its address. */
declare module '*.wav' {
  const source: number;
  export default source;
}
