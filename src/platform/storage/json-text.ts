/** A value that its owner has turned into text already. To anyone but the store it is the value itself. */
export class JsonText {
  constructor(readonly text: string) {}

  toJSON(): unknown {
    return JSON.parse(this.text);
  }
}
