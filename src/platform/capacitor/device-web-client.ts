import { CapacitorHttp, type HttpResponse } from '@capacitor/core';
import { FetchWebClient } from '../fetch-web-client';
import { WebError, type WebReply, type WebRequest } from '../web-client';

const textOf = ({ data }: HttpResponse): string => (typeof data === 'string' ? data : JSON.stringify(data ?? ''));

/** On a phone `fetch` follows redirects whatever it is told; only the native client itself can be kept from it. */
export class DeviceWebClient extends FetchWebClient {
  override async send(request: WebRequest): Promise<WebReply> {
    if (!request.refusesRedirects) return super.send(request);
    const { method, address: url, headers, json: data } = request;
    const reply = await CapacitorHttp.request({ method, url, headers, data, disableRedirects: true }).catch(() => {
      throw new WebError(0, '');
    });
    const text = textOf(reply);
    if (reply.status < 200 || reply.status > 299) throw new WebError(reply.status, text);
    return { status: reply.status, text };
  }
}
