import { useEffect, useState } from 'react';
import { View } from 'react-native';
import type { Currency } from '../../api/pos';
import type { Company } from '../../api/session';
import { router } from '../../core/router';
import { CommonStyles } from '../../ui/styles';
import { OfflineHeaderBar } from '../header/OfflineHeaderBar';
import { StoreGate } from '../opening/StoreGate';
import { ProformList } from '../proforms/ProformList';
import { refreshStore } from '../store/refresh';
import { store } from '../store/store';
import type { Row } from '../store/tables';
import { Transfer } from '../transfer/Transfer';
import { TransferDialog } from '../transfer/TransferDialog';

interface Inputs {
  company: Company;
}

export default function OfflineScreen({ company }: Inputs) {
  return <StoreGate company_id={company.id}>{() => <Selling company={company} />}</StoreGate>;
}

function Selling({ company }: Inputs) {
  const [transfer] = useState(() => new Transfer());
  const [setting, setSetting] = useState<Row<'setting'> | null>(null);
  const [currencies, setCurrencies] = useState<Currency[]>([]);
  const [index, setIndex] = useState(0);
  useEffect(() => {
    void store
      .first<Row<'setting'>>('SELECT * FROM setting WHERE company_id = ?', [company.id])
      .then((row) => setSetting(row ?? null));
    void store
      .all<Currency>(
        `SELECT c.*, cc.exchange_rate, cc.is_selected FROM company_currency cc
         JOIN currency c ON c.id = cc.currency_id WHERE cc.company_id = ?`,
        [company.id],
      )
      .then(setCurrencies);
  }, [company]);
  return (
    <View style={CommonStyles.screen}>
      <OfflineHeaderBar
        company={company}
        currencies={currencies}
        currency_index={index}
        setting={setting}
        onBack={() => router.replace('home')}
        onClients={() => undefined}
        onCurrency={setIndex}
        onSync={(group) => void refreshStore(group, transfer)}
        onProform={() => undefined}
      />
      <ProformList company_id={company.id} chosen={undefined} onSelect={() => undefined} />
      <TransferDialog transfer={transfer} />
    </View>
  );
}
