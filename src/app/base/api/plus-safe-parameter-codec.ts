import { HttpUrlEncodingCodec } from '@angular/common/http';

/** Encodes queries so that a plus sign doesn't arrive as a blank. */
export class PlusSafeParameterCodec extends HttpUrlEncodingCodec {
  override encodeKey(key: string): string {
    return super.encodeKey(key).replaceAll('+', '%2B');
  }

  override encodeValue(value: string): string {
    return super.encodeValue(value).replaceAll('+', '%2B');
  }
}
