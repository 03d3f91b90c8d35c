import { StyleSheet } from 'react-native';
import { WebView } from 'react-native-webview';

export interface WebPageProps {
  address: string;
  /** Told when it is there, or can't be had. */
  onLoaded: () => void;
}

/** Up to the path: what the page may lead to. Other addresses open in the device's own browser. */
const hostOf = (address: string): string => /^[a-z]+:\/\/[^/?#]+/i.exec(address)?.[0] ?? address;

/** A page of the company's own back end, which sees nothing of the device. */
export const WebPage = ({ address, onLoaded }: WebPageProps) => (
  <WebView
    source={{ uri: address }}
    originWhitelist={[hostOf(address)]}
    allowFileAccess={false}
    // Its address holds the sign-in: no copy of it stays on the device.
    incognito
    setSupportMultipleWindows={false}
    onLoadEnd={onLoaded}
    style={StyleSheet.absoluteFill}
  />
);
