package com.asterinet.react.tcpsocket;

import android.content.Context;
import android.net.ConnectivityManager;
import android.net.LinkProperties;
import android.net.Network;
import android.net.NetworkCapabilities;
import android.net.RouteInfo;

import java.io.IOException;
import java.net.InetAddress;
import java.net.Socket;

/**
 * A printer stands in the house. While the house has no internet, Android sends everything by the mobile network, where
 * there is no printer: its connection alone is led through the house.
 */
final class HouseNetwork {
    private HouseNetwork() {
    }

    static void lead(Context context, Socket socket, InetAddress printer) {
        ConnectivityManager networks = (ConnectivityManager) context.getSystemService(Context.CONNECTIVITY_SERVICE);
        Network nearest = null;
        int shared = -1;
        for (Network network : networks.getAllNetworks()) {
            NetworkCapabilities kind = networks.getNetworkCapabilities(network);
            LinkProperties link = networks.getLinkProperties(network);
            if (kind == null || link == null || isElsewhere(kind)) continue;
            for (RouteInfo route : link.getRoutes()) {
                // The more of the address a way names, the nearer it leads.
                int length = route.getDestination().getPrefixLength();
                if (length <= shared || !route.matches(printer)) continue;
                nearest = network;
                shared = length;
            }
        }
        if (nearest == null) return;
        try {
            nearest.bindSocket(socket);
        } catch (IOException refused) {
            // A company's private network lets nothing past it: then it goes the way of everything else.
        }
    }

    private static boolean isElsewhere(NetworkCapabilities kind) {
        return kind.hasTransport(NetworkCapabilities.TRANSPORT_CELLULAR)
                || kind.hasTransport(NetworkCapabilities.TRANSPORT_VPN);
    }
}
