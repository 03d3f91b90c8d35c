import { observer } from 'mobx-react-lite';
import { useEffect, useState } from 'react';
import { StyleSheet, Text, View } from 'react-native';
import type { Product } from '../../api/pos';
import type { Company } from '../../api/session';
import { currencyFormat } from '../../core/money';
import { CabysPicker } from '../../ui/cabys/CabysPicker';
import { HeaderBar } from '../../ui/HeaderBar';
import { ListView } from '../../ui/ListView';
import { Overlay } from '../../ui/Overlay';
import { Portal } from '../../ui/Portal';
import { SearchField } from '../../ui/SearchField';
import { useShape } from '../../ui/shape';
import { fitting } from '../../ui/styles';
import { pictureOf } from '../views/itemView';
import { Tile, TileName } from '../views/ProductTile';
import { ServiceChoice } from './ServiceChoice';

interface Props {
  visible: boolean;
  company: Pick<Company, 'id' | 'country_id' | 'currency'>;
  /** The screen closes the picker, when it has done what the choice is for. */
  selectService: (service: Product) => void;
  close: () => void;
}

/** Picks one of a company's services, over the screen that needs one. */
export const ServicePicker = ({ visible, ...props }: Props) => (
  <Portal>
    <Overlay visible={visible} side="right" onClose={props.close}>
      <Picker {...props} />
    </Overlay>
  </Portal>
);

const Picker = observer(function Picker({ company, selectService, close }: Omit<Props, 'visible'>) {
  const [choice] = useState(() => new ServiceChoice(company, selectService));
  const { services, pick } = choice;
  useEffect(() => void services.start(), [services]);
  const { width, tablet, landscape } = useShape();
  const columns = tablet ? (landscape ? 5 : 4) : landscape ? 3 : 2;
  const size = Math.floor(width / columns);
  return (
    <View style={[styles.screen, { width }]} role="dialog" aria-label="Servicios">
      <HeaderBar title="Servicios" onBack={close} />
      <SearchField list={services} />
      <ListView
        list={services}
        columns={columns}
        keyOf={({ id }) => id}
        icon="room-service-outline"
        empty="No hay Servicios que mostrar"
        renderRow={(service) => <ServiceTile service={service} size={size} currency={company.currency} onPick={pick} />}
      />
      <CabysPicker visible={choice.item !== null} cabys={null} close={choice.giveCode} />
    </View>
  );
});

interface TileProps {
  service: Product;
  size: number;
  currency: string;
  onPick: (service: Product) => void;
}

function ServiceTile({ service, size, currency, onPick }: TileProps) {
  const name = service.name.trim();
  const price = `${currency} ${currencyFormat(service.price)}`;
  const code = service.cabys?.code.trim();
  return (
    <Tile name={name} size={size} picture={pictureOf(service)} onPress={() => onPick(service)}>
      <TileName name={name} size={size} />
      <Text style={[styles.code, !code && styles.missing]} numberOfLines={1}>
        Cabys: {code || 'No definido'}
      </Text>
      <Text style={[styles.price, { fontSize: fitting(price, size - 18, 19) }]} numberOfLines={1}>
        {price}
      </Text>
    </Tile>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1, backgroundColor: 'white' },
  code: { color: '#e3e6e8', fontSize: 13, lineHeight: 17 },
  missing: { color: '#ffc46b' },
  price: { color: '#ffe14d', fontWeight: 'bold' },
});
